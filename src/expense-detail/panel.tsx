import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { Avatar, Card } from '@/ui';
import type { PersonFace } from '@/ui/people';

/** A card of the expense's page, whose blocks keep their distance by themselves. */
export const Panel = ({ children, style }: { children: ReactNode; style?: StyleProp<ViewStyle> }) => (
  <Card pad="compact" style={[{ marginBottom: 0 }, style]}>
    {children}
  </Card>
);

type FaceAvatarProps = { face: PersonFace; size?: 'xs' | 'sm' | 'md' | number; nameOnLongPress?: boolean };

export const FaceAvatar = ({ face, size = 'sm', nameOnLongPress }: FaceAvatarProps) => (
  <Avatar
    id={face.id}
    name={face.name}
    initials={face.initials}
    imageUrl={face.imageUrl}
    placeholder={face.placeholder}
    size={size}
    nameOnLongPress={nameOnLongPress}
  />
);
