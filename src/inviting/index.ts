/** Invitations as others receive them: a card, a message, a QR code. */
export { inviteMessage, type ShareableInvite } from './invite';
export { InviteCard, InviteCardHost } from './invite-card';
export { QRCode } from './qr-code';
export { shareInvite } from './share-invite';
