import { Avatar, type AvatarProps } from './avatar';
import type { PersonFace } from './faces';

type FaceAvatarProps = Pick<AvatarProps, 'size' | 'ringColor' | 'nameOnLongPress'> & { face: PersonFace };

/** The avatar of a face from a list of people. */
export const FaceAvatar = ({ face, ...look }: FaceAvatarProps) => (
  <Avatar
    id={face.id}
    name={face.name}
    initials={face.initials}
    imageUrl={face.imageUrl}
    placeholder={face.placeholder}
    {...look}
  />
);
