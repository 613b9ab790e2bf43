/*
 * Renders a scrolling tab with a hero on a dark ground and, under it, a rounded panel of twenty
 * expense rows. The scroll view sends its movement to the handler from useDriftingHero, and the
 * style from that same call moves the wrapper round the hero, so the two have to stay a pair.
 */
import { View } from 'react-native';
import Animated from 'react-native-reanimated';
import { colors, Group, Hero, ListRow, PAGE_PAD, radius, TAB_HERO } from '@/ui';
import { palette } from '../base/palette';
import { useDriftingHero } from '../headers';

/**
 * The index starts at 0, so the titles run from "Expense 1" to "Expense 20". Each title doubles as
 * its row's React key and must stay unique.
 */
const ROWS = Array.from({ length: 20 }, (_, index) => `Expense ${index + 1}`);

/** A tab whose hero sinks and fades as its list comes up over it. */
export function DriftingSection() {
  const { onScroll, heroStyle } = useDriftingHero();
  // The pine colour sits on the scroll view itself, while the panel paints its own background and
  // so covers the hero as it rises.
  return (
    <Animated.ScrollView
      onScroll={onScroll}
      scrollEventThrottle={16}
      style={{ flex: 1, backgroundColor: palette.pine }}
    >
      <Animated.View style={[{ padding: PAGE_PAD, paddingVertical: 40 }, heroStyle]}>
        <Hero
          label="Spent this period"
          labelColor={colors.onInkMuted}
          color={colors.onInk}
          dollars={1286.4}
          variant="title1"
          block={TAB_HERO}
          chip="12 days · 31 expenses"
        />
      </Animated.View>
      <View
        style={{
          backgroundColor: colors.bg,
          borderTopLeftRadius: radius.lg,
          borderTopRightRadius: radius.lg,
          padding: PAGE_PAD,
        }}
      >
        <Group title="This period">
          {ROWS.map((title) => (
            <ListRow key={title} icon="cart-outline" title={title} />
          ))}
        </Group>
      </View>
    </Animated.ScrollView>
  );
}
