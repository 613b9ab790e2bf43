/** People as faces, and picking among them. */
export { FACE_MARGIN, FaceButton } from './face-button';
export { FaceLine } from './face-line';
export { faceLabel, friendPhoto, joinNames, namedFaces, type PersonFace, personPhoto } from './faces';
export { IconAction } from './icon-action';
export { EditIcon, ItemActions } from './item-actions';
export { OwnerFaces } from './owner-faces';
export { OwnerPicker } from './owner-picker';
export { PayerPicker } from './payer-picker';
export { PeoplePicker } from './people-picker';
export { RevealLabel } from './reveal-label';
export { rosterInitials } from './roster-initials';
