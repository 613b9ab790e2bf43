import type { ReactNode } from 'react';
import { useWindowDimensions, View } from 'react-native';
import { Row } from '../base/row';
import { avatarSize, colors, isAndroid, PAGE_PAD, radius, space } from '../base/tokens';
import { PhotoLightbox } from '../photos/photo-lightbox';
import { SpokenImage } from '../photos/spoken-image';
import { Text } from '../text/text';
import { BrandTile } from './brand-tile';

const PHOTO = 168;
/** Of the page's width, for a message and its face. */
const WIDEST = 0.82;

type ChatBubbleProps = {
  /** The viewer wrote it. */
  mine: boolean;
  text: string;
  /** Addresses of pictures. */
  photos?: readonly string[];
  /** A press shows the whole of a photo. */
  opensPhotos?: boolean;
  /** Worded by the caller; empty for no line at all. */
  time: string;
  /** Sent, and not yet confirmed. */
  pending?: boolean;
  /** Off for all but the first message of a run; its place stays. */
  showFace?: boolean;
  /** The other side's, in place of the app's own. */
  face?: ReactNode;
  /** Whose face that is, for those who can't see it. */
  name?: string;
  /** Under the bubble. */
  children?: ReactNode;
};

/** One message. */
export function ChatBubble({
  mine,
  text,
  photos = [],
  opensPhotos = false,
  time,
  pending = false,
  showFace = true,
  face,
  name = 'Hovi',
  children,
}: ChatBubbleProps) {
  const writer = mine ? 'You' : name;
  const indent = mine ? 0 : avatarSize.xs + space[2];
  return (
    <View
      role="group"
      aria-label={writer}
      style={{ alignItems: mine ? 'flex-end' : 'flex-start', marginBottom: space[2] }}
    >
      <Row style={{ maxWidth: `${100 * WIDEST}%`, alignItems: 'flex-end', gap: space[2] }}>
        {!mine && (
          <View style={{ width: avatarSize.xs }}>
            {showFace && (face ?? <BrandTile size={avatarSize.xs} />)}
          </View>
        )}
        <View
          style={{
            flexShrink: 1,
            gap: space[2],
            paddingHorizontal: space[3],
            paddingVertical: space[2],
            borderRadius: radius.md,
            overflow: 'hidden',
            backgroundColor: mine ? colors.card : colors.sunk,
            opacity: pending ? 0.6 : 1,
          }}
        >
          {photos.length > 0 && <Photos photos={photos} opens={opensPhotos} indent={indent} />}
          {text !== '' && (
            // Android reads no names of groups.
            <Text selectable aria-label={isAndroid ? `${writer}: ${text}` : undefined}>
              {text}
            </Text>
          )}
        </View>
      </Row>
      {time !== '' && (
        <Text variant="caption" color={colors.textFaint} style={{ marginTop: space[1], marginLeft: indent }}>
          {pending ? 'Sending…' : time}
        </Text>
      )}
      {children && <View style={{ marginTop: space[2], marginLeft: indent }}>{children}</View>}
    </View>
  );
}

type PhotosProps = { photos: readonly string[]; opens: boolean; indent: number };

function Photos({ photos, opens, indent }: PhotosProps) {
  const { width } = useWindowDimensions();
  const room = WIDEST * (width - 2 * PAGE_PAD) - indent - 2 * space[3];
  const inRow = Math.max(1, Math.floor((room + space[1]) / (PHOTO + space[1])));
  // A row that wraps would fill all the room, however little of it the photos need.
  return (
    <Row style={{ flexWrap: 'wrap', gap: space[1], maxWidth: inRow * (PHOTO + space[1]) - space[1] }}>
      {photos.map((uri) => {
        const photo = (
          <SpokenImage
            key={uri}
            source={{ uri }}
            label="Photo"
            style={{ width: PHOTO, height: PHOTO, borderRadius: radius.sm, backgroundColor: colors.sunk }}
          />
        );
        return opens ? (
          <PhotoLightbox key={uri} uri={uri}>
            {photo}
          </PhotoLightbox>
        ) : (
          photo
        );
      })}
    </Row>
  );
}
