/*
 * Draws the round badge of an expense's category and, when there is an avatar, the payer's face
 * over its lower right edge. The surface decides the badge's fill and, together with the ground,
 * the ring that sets the face off from the badge.
 */
import { View } from 'react-native';
import type { ActivityItem } from '@/money/activity-item';
import { faceInitials } from '@/money/person-labels';
import { colors, iconSize, radius } from '../../base/tokens';
import { Icon } from '../../icons/icon';
import { Avatar } from '../../people/avatar';

export const TILE_WIDTH = 55;
export const TILE_HEIGHT = 44;
const FACE_SIZE = 26;
/**
 * Used for left and top alike. Across, 29 + 26 = 55 fills the tile's width exactly; down, the face
 * reaches 11 below the tile's height of 44, into the space under it.
 */
const FACE_OFFSET = 29;

/** What a row stands on: the page, or a card. */
export type Surface = 'ground' | 'card';

type ExpenseTileProps = Pick<ActivityItem, 'badge' | 'avatar'> & {
  /** The colour behind the row, which the face is cut out of. */
  ground?: string;
  /**
   * On a card the ring takes the card's colour and the ground is ignored.
   */
  surface?: Surface;
};

/** What an expense was for, with the face of whoever paid. */
export function ExpenseTile({ badge, avatar, ground = colors.bg, surface = 'ground' }: ExpenseTileProps) {
  return (
    <View style={{ width: TILE_WIDTH, height: TILE_HEIGHT }}>
      <Badge badge={badge} size={TILE_HEIGHT} surface={surface} />
      {avatar && (
        <View style={{ position: 'absolute', left: FACE_OFFSET, top: FACE_OFFSET }}>
          <Avatar
            id={avatar.id}
            name={avatar.name}
            imageUrl={avatar.photoUrl}
            placeholder={avatar.placeholder}
            initials={avatar.placeholder ? undefined : faceInitials(avatar.name, 1)}
            size={FACE_SIZE}
            ringColor={surface === 'card' ? colors.card : ground}
          />
        </View>
      )}
    </View>
  );
}

type BadgeProps = Pick<ActivityItem, 'badge'> & { size: number; surface: Surface };

/**
 * Spoken as one image by its label. The size sets the disc alone; the icon in it stays the same.
 */
export function Badge({ badge, size, surface }: BadgeProps) {
  return (
    <View
      accessible
      accessibilityRole="image"
      aria-label={badge.label}
      style={{
        width: size,
        height: size,
        borderRadius: radius.full,
        backgroundColor: surface === 'card' ? colors.sunk : colors.card,
        alignItems: 'center',
        justifyContent: 'center',
      }}
    >
      <Icon name={badge.icon} size={iconSize.md} color={colors.text} />
    </View>
  );
}
