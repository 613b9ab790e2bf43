/** Invitations as others receive them: a card, a message, a QR code, and the page it leads to. */

export { CodeCard } from './code-card';
export { CodeStatus } from './code-status';
export { GroupBadge } from './group-badge';
export {
  InvitationLoading,
  InvitationPage,
  InvitationProblem,
  InvitationTitle,
  MovingOut,
  NotNow,
} from './invitation-page';
export type { ShareableInvite } from './invite';
export { InviteCardHost } from './invite-card';
export { QRCode } from './qr-code';
export { shareInvite } from './share-invite';
