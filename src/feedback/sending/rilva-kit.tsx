/*
 * Supplies the colours, text styles, logo, tag and switch from which the feedback screens are
 * built. A screen asks useRilvaFonts for the face names and passes them down, and rilvaType turns
 * them into text styles. Until the faces are loaded the names are undefined, so the same styles
 * work before and after loading.
 */
import { FragmentMono_400Regular } from '@expo-google-fonts/fragment-mono/400Regular';
import { InterTight_400Regular } from '@expo-google-fonts/inter-tight/400Regular';
import { InterTight_500Medium } from '@expo-google-fonts/inter-tight/500Medium';
import { useFonts } from 'expo-font';
import type { StyleProp, TextStyle, ViewStyle } from 'react-native';
import { View } from 'react-native';
import Svg, { Defs, LinearGradient, Path, Stop } from 'react-native-svg';
import { Press } from '@/ui/controls/press';
import { PlatformText } from '@/ui/text/platform-text';

/** The look of the feedback service, which is not the app's own. */
export const N = {
  bg: '#fff',
  fg: '#08090B',
  muted: 'rgba(8,9,11,0.45)',
  soft: 'rgba(8,9,11,0.8)',
  line: 'rgba(8,9,11,0.1)',
  fill: 'rgba(8,9,11,0.05)',
  accent: '#E5530C',
  ok: '#1F7A45',
  err: '#C23B1A',
  btn: '#08090B',
  btnFg: '#fff',
  radius: 0,
} as const;

export const NText = PlatformText;

/** Names of the loaded faces; none until all are there. */
export type RilvaFonts = { sans?: string; medium?: string; mono?: string };

/** Until they are loaded its texts stand in the phone's own face. */
const FACES = { InterTight_400Regular, InterTight_500Medium, FragmentMono_400Regular };
/**
 * These names must match the keys of FACES, because useFonts registers each face under its key and
 * fontFamily finds it by that name.
 */
const LOADED: RilvaFonts = {
  sans: 'InterTight_400Regular',
  medium: 'InterTight_500Medium',
  mono: 'FragmentMono_400Regular',
};
/**
 * An undefined fontFamily selects the system face. Both results are constants, so the object
 * handed down changes only when loading ends.
 */
const NOT_LOADED: RilvaFonts = {};

export function useRilvaFonts(): RilvaFonts {
  // The error that useFonts also returns is left aside: if loading fails, `loaded` stays false and
  // the texts keep the system face.
  const [loaded] = useFonts(FACES);
  return loaded ? LOADED : NOT_LOADED;
}

/**
 * The loaded medium face already carries its weight, so fontWeight is left undefined for it. Only
 * the system face has to be asked for '500'. Callers put overrides after these styles in an array,
 * where the later entry wins.
 */
export const rilvaType = (fonts: RilvaFonts) =>
  ({
    body: { fontFamily: fonts.sans, fontSize: 14, lineHeight: 20, color: N.fg },
    medium: {
      fontFamily: fonts.medium,
      fontWeight: fonts.medium ? undefined : '500',
      fontSize: 14,
      lineHeight: 20,
      color: N.fg,
    },
    label: {
      fontFamily: fonts.mono,
      fontSize: 11,
      lineHeight: 14,
      letterSpacing: 0.44,
      textTransform: 'uppercase',
      color: N.muted,
    },
  }) satisfies Record<string, TextStyle>;

/**
 * The coordinate space in which the outline is drawn. The height of the logo is derived from it,
 * so a width of 30 gives 30 × 392 / 904, about 13.
 */
const MARK = { width: 904, height: 392 };
const MARK_OUTLINE =
  'M0 392C132 392 190 330 262 206C346 62 408 0 540 0H904C772 0 714 62 642 186C558 330 496 392 364 392Z';

/** The service's logo. */
export function RilvaMark({ width, style }: { width: number; style?: StyleProp<ViewStyle> }) {
  // The logo is decoration, so it is hidden from screen readers. The path finds its gradient
  // through the id, so the id and the fill must be changed together.
  return (
    <View aria-hidden style={style}>
      <Svg
        width={width}
        height={(width * MARK.height) / MARK.width}
        viewBox={`0 0 ${MARK.width} ${MARK.height}`}
      >
        <Defs>
          <LinearGradient id="rilva-g" x1="0" y1="1" x2="1" y2="0.6">
            <Stop offset="0" stopColor="#E0391A" />
            <Stop offset="0.45" stopColor="#FF6215" />
            <Stop offset="1" stopColor="#FFF28E" />
          </LinearGradient>
        </Defs>
        <Path d={MARK_OUTLINE} fill="url(#rilva-g)" />
      </Svg>
    </View>
  );
}

type RilvaTagProps = { text: string; fonts: RilvaFonts; dot?: boolean; style?: StyleProp<ViewStyle> };

export function RilvaTag({ text, fonts, dot = false, style }: RilvaTagProps) {
  // The text is held to one line and cut off if it is too long, so a tag cannot push the layout
  // below it down.
  return (
    <View style={[{ flexDirection: 'row', alignItems: 'center', gap: 6 }, style]}>
      {dot && <View style={{ width: 6, height: 6, backgroundColor: N.accent }} />}
      <NText numberOfLines={1} style={rilvaType(fonts).label}>
        {text}
      </NText>
    </View>
  );
}

type RilvaSwitchProps = {
  value: boolean;
  /**
   * Receives the opposite of `value`. The switch keeps no state of its own and moves only when the
   * caller passes the new value back.
   */
  onValueChange: (value: boolean) => void;
  title: string;
  /**
   * Drawn under the title and also given to screen readers as the hint.
   */
  caption?: string;
  fonts: RilvaFonts;
};

/** A row that is one switch. */
export function RilvaSwitch({ value, onValueChange, title, caption, fonts }: RilvaSwitchProps) {
  const type = rilvaType(fonts);
  // The track is 34 by 20 with a border of 1, which leaves 32 by 18 inside. A thumb of 12 at left
  // 3 or 17 therefore keeps a gap of 3 at the near end (17 + 12 + 3 = 32) and above and below it
  // (3 + 12 + 3 = 18). Change these sizes together.
  return (
    <Press
      role="switch"
      selected={value}
      label={title}
      accessibilityHint={caption}
      onPress={() => onValueChange(!value)}
      style={{
        flexDirection: 'row',
        alignItems: 'flex-start',
        gap: 12,
        padding: 12,
        borderWidth: 1,
        borderColor: N.line,
        backgroundColor: N.fill,
      }}
    >
      <View
        style={{
          width: 34,
          height: 20,
          borderWidth: 1,
          borderColor: value ? N.accent : N.line,
          backgroundColor: value ? N.accent : N.bg,
        }}
      >
        <View
          style={{
            position: 'absolute',
            top: 3,
            left: value ? 17 : 3,
            width: 12,
            height: 12,
            backgroundColor: value ? N.bg : N.muted,
          }}
        />
      </View>
      <View style={{ flex: 1, gap: 2 }}>
        <NText style={type.medium}>{title}</NText>
        {caption && (
          <NText style={[type.body, { fontSize: 12, lineHeight: 16, color: N.muted }]}>{caption}</NText>
        )}
      </View>
    </Press>
  );
}
