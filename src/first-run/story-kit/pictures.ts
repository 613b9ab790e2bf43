/*
 * Bundles the stories' pictures. The paths are written out because Metro resolves `require` only
 * for literal strings.
 */
import type { ImageRequireSource } from 'react-native';

/** The user and the three sample housemates of the stories. */
export const FACE = {
  you: require('../../../assets/onboarding/face-you.jpg'),
  tavi: require('../../../assets/onboarding/face-tavi.jpg'),
  kelu: require('../../../assets/onboarding/face-kelu.jpg'),
  lunda: require('../../../assets/onboarding/face-lunda.jpg'),
} satisfies Record<string, ImageRequireSource>;

/**
 * `satisfies` checks the values without widening the keys, so this stays a union of the exact
 * names.
 */
export type FaceKey = keyof typeof FACE;

export const DINNER_PHOTO: ImageRequireSource = require('../../../assets/onboarding/hero-dinner.jpg');
export const RECEIPT_PHOTO: ImageRequireSource = require('../../../assets/onboarding/receipt.jpg');
