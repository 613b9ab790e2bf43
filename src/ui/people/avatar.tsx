import { useState } from 'react';
import { Image, StyleSheet, View } from 'react-native';
import { alpha } from '../base/palette';
import { avatarSize, colors, radius, ringWidth } from '../base/tokens';
import { NameTipTrigger } from '../controls/name-tip-trigger';
import { atOnce } from '../photos/at-once';
import { SkeletonCircle } from '../states/skeleton';
import { Text } from '../text/text';
import { avatarColor, type ColorPair, personColor } from './person-colors';
import { PersonGlyph } from './person-glyph';

export type AvatarSize = keyof typeof avatarSize | number;

export type AvatarProps = {
  /** Keeps the colour behind letters the same when the name changes. */
  id?: string;
  name: string;
  size?: AvatarSize;
  imageUrl?: string | null;
  /** Letters in place of the drawn figure. */
  initials?: string;
  /** A person without an account. */
  placeholder?: boolean;
  /** Letters in this colour on a quiet ground. */
  ink?: string;
  /** Letters with an outline. */
  outline?: boolean;
  ringColor?: string;
  busy?: boolean;
  /** Holding the face shows the name, or the text given. */
  nameOnLongPress?: boolean | string;
};

/** A person's face: a photo, else letters, else a drawn figure, in the colours that are theirs. */
export function Avatar({ nameOnLongPress = false, ...props }: AvatarProps) {
  if (!nameOnLongPress) return <Face {...props} />;
  return (
    <NameTipTrigger
      text={nameOnLongPress === true ? props.name : nameOnLongPress}
      size={diameterOf(props.size)}
    >
      <Face {...props} />
    </NameTipTrigger>
  );
}

type FaceProps = Omit<AvatarProps, 'nameOnLongPress'>;

function Face(props: FaceProps) {
  const { name, imageUrl, initials, placeholder = false, ringColor = colors.card, busy = false } = props;
  const [settled, setSettled] = useState<{ url: string; loaded: boolean }>();
  const size = diameterOf(props.size);
  const outlined = Boolean(props.outline && initials);
  const quietRing = placeholder || outlined;
  const pair = pairOf(props);
  const photo = settled?.url === imageUrl ? settled : undefined;
  const loading = busy || Boolean(!initials && imageUrl && !photo);

  return (
    <View
      // Its letters tell nothing to the ear; the name stands beside it, or in what can be pressed.
      aria-hidden
      style={{
        width: size,
        height: size,
        borderRadius: radius.full,
        borderWidth: quietRing ? 1 : ringWidth,
        borderColor: quietRing ? colors.border : ringColor,
        // What lies under a photo would show as a line around it.
        backgroundColor: photo?.loaded ? ringColor : pair.bg,
        alignItems: 'center',
        justifyContent: 'center',
        overflow: 'hidden',
      }}
    >
      {initials ? (
        <Text
          variant={outlined ? 'captionMedium' : size >= 64 ? 'title2' : size >= 40 ? 'bodyStrong' : 'micro'}
          color={pair.fg}
          numberOfLines={1}
          allowFontScaling={false}
          // Two letters of the usual size would not fit into the smallest faces.
          style={size < avatarSize.sm && { fontSize: 9, letterSpacing: 0 }}
        >
          {initials}
        </Text>
      ) : (
        !photo?.loaded && <PersonGlyph name={name} size={size} color={pair.fg} />
      )}
      {imageUrl && (
        <Image
          source={{ uri: imageUrl }}
          defaultSource={atOnce(imageUrl)}
          resizeMode="cover"
          // Android would fade it in over what has lost its ground by then.
          fadeDuration={0}
          onLoad={() => setSettled({ url: imageUrl, loaded: true })}
          onError={() => setSettled({ url: imageUrl, loaded: false })}
          style={StyleSheet.absoluteFill}
        />
      )}
      {loading && (
        <SkeletonCircle
          size={size}
          ink={alpha(colors.text, 0.16)}
          style={{ position: 'absolute', top: -ringWidth, left: -ringWidth }}
        />
      )}
    </View>
  );
}

function diameterOf(size: AvatarSize = 'sm'): number {
  return typeof size === 'number' ? size : avatarSize[size];
}

function pairOf({ id, name, initials, placeholder, ink, outline }: FaceProps): ColorPair {
  if (!initials) return placeholder ? { bg: colors.sunk, fg: colors.textFaint } : avatarColor(name);
  if (outline) return { bg: colors.card, fg: colors.text };
  return ink ? { bg: colors.sunk, fg: ink } : personColor(id ?? name);
}
