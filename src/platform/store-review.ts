import { requireOptionalNativeModule } from 'expo-modules-core';
import * as StoreReview from 'expo-store-review';

export type StoreReviewService = {
  hasAction(): Promise<boolean>;
  requestReview(): Promise<void>;
};

/** The store's own prompt for a rating; null on phones without it. */
export const storeReview: StoreReviewService | null = requireOptionalNativeModule('ExpoStoreReview')
  ? { hasAction: StoreReview.hasAction, requestReview: StoreReview.requestReview }
  : null;
