import { JOIN_ORIGIN } from '@/core/invitations/join-codes';

/** Where people find Hovi, as it is printed. */
export const SHARE_ADDRESS = JOIN_ORIGIN.replace(/^https?:\/\//, '');

/** Goes with every picture of a receipt or a settle-up. */
export const SHARE_CAPTION = `Split with Hovi · ${SHARE_ADDRESS}`;
