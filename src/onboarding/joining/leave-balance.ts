/*
 * Resolves to an empty confirm context, whatever house, currency or user.
 */
import type { ConfirmContext } from '@/ui/interaction/confirm';

export const leaveBalanceCtx = async (
  _houseId: string,
  _currency: string,
  _userId: string,
): Promise<ConfirmContext> => ({});
