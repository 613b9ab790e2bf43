import { router } from 'expo-router';
import type { ConfirmRequest } from './hosts';

export type TypedRequest = Omit<ConfirmRequest, 'alt'>;

let pending: TypedRequest | null = null;

/** Asks on the screen where the user types a word. A second question meanwhile is answered with no. */
export function openTypedConfirm(
  id: TypedRequest['id'],
  ctx: TypedRequest['ctx'],
  run?: TypedRequest['run'],
): Promise<boolean> {
  if (pending) return Promise.resolve(false);
  return new Promise((resolve) => {
    pending = { id, ctx, run, resolve };
    router.push('/typed-confirm');
  });
}

export const currentTypedRequest = () => pending;

export function settleTypedRequest(request: TypedRequest, yes: boolean): void {
  if (pending === request) pending = null;
  request.resolve(yes);
}
