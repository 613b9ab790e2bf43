/*
 * Shows the introduction to a feature named by the route's `feature` parameter. `FeatureIntro`
 * looks the parameter up in `INTROS` and hands the entry's fields to `IntroPage`, or falls back to
 * `Nothing` when there is no match. The page fades its beats in one after another and ends in a
 * single button, which leads to the set-up page if the entry names one and otherwise leaves.
 */
import { type Href, router, useLocalSearchParams } from 'expo-router';
import { View } from 'react-native';
import { goBackOr } from '@/shell/navigation/leave';
import { Button, colors, iconSize, PAGE_PAD, radius, SheetFoot, SheetScroll, space, Text } from '@/ui';
import { FadeIn } from '@/ui/base/fade-in';
import { Press } from '@/ui/controls/press';
import { HoviIcon, type HoviIconName } from '@/ui/icons/hovi-icon';
import { Icon } from '@/ui/icons/icon';

/**
 * The text also serves as the React key, so no two beats of an intro may share it. `bg` shows only
 * behind a glyph, and without it the accent wash is used.
 */
type Beat = { text: string; glyph?: HoviIconName; bg?: string };

type Intro = {
  eyebrow: string;
  title: string;
  beats: readonly Beat[];
  /** Where the feature is set up. */
  cta?: { label: string; href: Href };
  note?: string;
};

/**
 * The key type is `unknown` because a route parameter can be a string, a list or absent; whatever
 * isn't a key here simply finds nothing.
 */
const INTROS = new Map<unknown, Intro>([
  [
    'rosters',
    {
      eyebrow: 'How it works',
      title: 'Whose turn is it, settled before it starts an argument.',
      beats: [
        {
          text: 'A house can run as many rosters as it needs — cooking, kitchen clean, bins, bathroom. Each one works the way your house already does it.',
          glyph: 'roster',
        },
        {
          text: 'Fixed days: everyone owns their days of the week. Tarin cooks Monday, Wednesday and Saturday; Kemo takes Tuesday, Thursday and Friday.',
          glyph: 'fixed-days',
        },
        {
          text: 'Or take turns: the house rotates in order, daily, weekly, fortnightly or monthly. The turn moves on by the calendar — nobody has to remember to tick it over.',
          glyph: 'take-turns',
          bg: colors.positiveWash,
        },
      ],
      cta: { label: 'Set up a roster', href: '/new-roster' },
    },
  ],
]);

/**
 * The beat at place n starts after 120 + n × 110 ms, so three beats start at 120, 230 and 340 ms.
 */
const FIRST_BEAT_MS = 120;
const NEXT_BEAT_MS = 110;

const leave = () => goBackOr('/');

/** Explains a feature of the house in a few short beats, and leads to where it is set up. */
export function FeatureIntro() {
  const intro = INTROS.get(useLocalSearchParams().feature);
  return intro ? <IntroPage {...intro} /> : <Nothing />;
}

/**
 * The set-up button replaces this page in the history, so going back from there doesn't lead
 * through the intro again.
 */
function IntroPage({ eyebrow, title, beats, cta, note }: Intro) {
  return (
    <SheetScroll
      style={{ flex: 1, backgroundColor: colors.bg }}
      contentContainerStyle={{ padding: PAGE_PAD, gap: space[6] }}
    >
      <Press label="Close" onPress={leave} reach={12} style={{ alignSelf: 'flex-start' }}>
        <Icon name="chevron-down" size={iconSize.lg} color={colors.text} />
      </Press>
      <View style={{ gap: space[2] }}>
        <Text variant="micro" color={colors.accentInk} style={{ textTransform: 'uppercase' }}>
          {eyebrow}
        </Text>
        <Text variant="title1" accessibilityRole="header">
          {title}
        </Text>
      </View>
      {beats.map((beat, place) => (
        <FadeIn key={beat.text} delay={FIRST_BEAT_MS + place * NEXT_BEAT_MS} style={{ gap: space[4] }}>
          <Text>{beat.text}</Text>
          {beat.glyph && (
            <View style={[picture, { backgroundColor: beat.bg ?? colors.accentWash }]}>
              <HoviIcon name={beat.glyph} size={56} active />
            </View>
          )}
        </FadeIn>
      ))}
      {note && (
        <Text variant="caption" color={colors.textMuted} tabular>
          {note}
        </Text>
      )}
      <SheetFoot>
        {cta ? (
          <Button title={cta.label} onPress={() => router.replace(cta.href)} />
        ) : (
          <Button title="Got it" onPress={leave} />
        )}
      </SheetFoot>
    </SheetScroll>
  );
}

function Nothing() {
  return (
    <View
      style={{
        flex: 1,
        alignItems: 'center',
        justifyContent: 'center',
        gap: space[5],
        padding: PAGE_PAD,
        backgroundColor: colors.bg,
      }}
    >
      <Text variant="title2" accessibilityRole="header" style={{ textAlign: 'center' }}>
        Nothing to show here
      </Text>
      <Button title="Go back" onPress={leave} />
    </View>
  );
}

/**
 * `as const` keeps 'center' a literal type, which a style needs; a plain string would not fit. It
 * may stand below its use because `IntroPage` reads it only when rendering.
 */
const picture = {
  height: 168,
  borderRadius: radius.lg,
  alignItems: 'center',
  justifyContent: 'center',
} as const;
