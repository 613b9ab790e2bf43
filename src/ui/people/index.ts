/** People as faces, and picking among them. */
export { FaceAvatar } from './face-avatar';
export { FACE_MARGIN } from './face-button';
export { friendPhoto, joinNames, namedFaces, type PersonFace, personPhoto } from './faces';
export { EditIcon, ItemActions } from './item-actions';
export { OwnerFaces } from './owner-faces';
export { OwnerPicker } from './owner-picker';
export { PayerPicker } from './payer-picker';
export { PeoplePicker } from './people-picker';
export { rosterInitials } from './roster-initials';
