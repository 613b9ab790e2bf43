/*
 * Shows three cards for where the user lives and opens a panel under the chosen one. The parent
 * owns what is open: a tap goes through `press`, which either leaves the page or reports a choice
 * through `onOpen`, and the `open` that comes back decides which cards stay and which panel
 * follows. 'create' and 'none' have a panel here, while 'join' has none and is left to the parent.
 * A first run differs from a later visit in its heading, its way out and what some cards do.
 */
import { StatusBar } from 'expo-status-bar';
import { type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { KeyboardAwareScrollView } from 'react-native-keyboard-controller';
import Animated, { FadeIn, FadeOut, LinearTransition, useSharedValue } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useHouseless } from '@/core/flags/houseless';
import { useSession } from '@/core/session/session-provider';
import {
  BUTTON_INK,
  CANVAS_BOTTOM,
  CANVAS_PAD,
  CARD_RADIUS,
  FlowBackdrop,
  FlowTopBar,
  GLASS,
  GLASS_EDGE,
  GLASS_RAISED,
  GlassCard,
  INK,
  INK_QUIET,
  INK_SOFT,
  MARIGOLD,
  PrimaryButton,
  QuietLink,
  Rise,
  useHeadlineVariant,
} from '@/first-run/dark-canvas';
import { SIGN_IN_GROUND } from '@/first-run/sign-in';
import { firstNameOr } from '@/money/person-labels';
import { sentence } from '@/money/text';
import { hapticSelect } from '@/platform/haptics';
import { iconSize, space, Text } from '@/ui';
import { reduceMotion, spring } from '@/ui/base/motion';
import { Press } from '@/ui/controls/press';
import { Icon, type IconName } from '@/ui/icons/icon';
import { CreateHouse } from './create-house';
import type { NewHouse } from './use-new-house';

/**
 * 'none' is a choice of its own, going on without a house. That nothing is open is written as
 * null.
 */
export type Choice = 'create' | 'join' | 'none';

type Card = { choice: Choice; title: string; note: string; icon: IconName };

/**
 * The order on screen and, through the index, the order of arrival: with no card open the delays
 * are 200, 280 and 360 ms.
 */
const CARDS: Card[] = [
  {
    choice: 'create',
    title: 'Start a house',
    note: 'Set up your place and invite the others',
    icon: 'home-outline',
  },
  { choice: 'join', title: 'Join a house', note: 'Scan their QR or enter the code', icon: 'qr-code-outline' },
  {
    choice: 'none',
    title: 'Just me for now',
    note: 'Trips and a tab with friends',
    icon: 'airplane-outline',
  },
];
/**
 * Spread after the 'none' card's own props, so these two texts replace its title and note while
 * its icon stays.
 */
const BACK_CARD = { title: 'Back to the app', note: 'Keep going without a house' };

/** Small print stands all over this page, also before the lit windows. */
const SHADE = 0.84;

type ChoicesProps = {
  firstRun: boolean;
  /**
   * Made by the parent, so the form keeps what was typed when its panel closes.
   */
  newHouse: NewHouse;
  open: Choice | null;
  /**
   * Gets null when the open card is tapped again.
   */
  onOpen: (choice: Choice | null) => void;
  /**
   * Takes the place of the 'create' panel on a first run.
   */
  onStartHouse: () => void;
  /**
   * Serves the top bar outside a first run, and the 'none' card for somebody who already goes
   * without a house.
   */
  onBackToApp: () => void;
  /**
   * Called by the button inside the 'none' panel; the card itself only opens that panel.
   */
  onNone: () => void;
  savingNone: boolean;
  onSignOut: () => void;
};

export function Choices({
  firstRun,
  newHouse,
  open,
  onOpen,
  onStartHouse,
  onBackToApp,
  onNone,
  savingNone,
  onSignOut,
}: ChoicesProps) {
  const { profile } = useSession();
  const { bottom } = useSafeAreaInsets();
  const variant = useHeadlineVariant();
  // Nothing here changes this value, so the backdrop keeps the same shade throughout.
  const shade = useSharedValue(SHADE);
  // Anything but a plain true from the flag counts as no. On a first run this is false whatever
  // the flag says, so the 'none' card opens its panel there.
  const goesWithout = useHouseless() === true && !firstRun;
  const firstName = firstNameOr(profile?.name, '');

  // The two ways off the page are tested first; what remains is a toggle. With 'none' open, a tap
  // on 'none' reports null and brings the other cards back.
  function press(card: Choice): void {
    hapticSelect();
    if (card === 'create' && firstRun) onStartHouse();
    else if (card === 'none' && goesWithout) onBackToApp();
    else onOpen(open === card ? null : card);
  }

  // The `choice` as key keeps the chosen card mounted while the others leave, so it can slide up
  // instead of being built anew. `keyboardShouldPersistTaps` lets a tap on an address suggestion
  // count while the keyboard is up; otherwise the first tap would only close the keyboard. The
  // flexible empty view before 'Sign out' pushes that link to the bottom when the page is short.
  return (
    <View style={{ flex: 1, backgroundColor: SIGN_IN_GROUND }}>
      <StatusBar style="light" />
      <FlowBackdrop shade={shade} />
      <FlowTopBar onBack={firstRun ? undefined : onBackToApp} backLabel="Back to the app" />
      <KeyboardAwareScrollView
        bottomOffset={space[6]}
        keyboardShouldPersistTaps="handled"
        showsVerticalScrollIndicator={false}
        bounces={false}
        style={{ flex: 1 }}
        contentContainerStyle={[styles.column, { paddingBottom: bottom + CANVAS_BOTTOM }]}
      >
        <Rise order={0}>
          <Text variant={variant} color={INK} accessibilityRole="header">
            {firstRun ? `${sentence(`Namaste${firstName && `, ${firstName}`}`)} Where’s home?` : 'Your home'}
          </Text>
        </Rise>
        <Rise order={1} style={{ marginBottom: space[3] }}>
          <Text color={INK_SOFT}>
            Start your house, join the one you live in, or keep it to trips and friends for now.
          </Text>
        </Rise>
        {CARDS.map(({ choice, ...card }, index) =>
          open === null || open === choice ? (
            <MovingCard key={choice} delay={open ? 0 : 200 + 80 * index}>
              <ChoiceCard
                {...card}
                {...(choice === 'none' && goesWithout && BACK_CARD)}
                open={open === choice}
                onPress={() => press(choice)}
              />
            </MovingCard>
          ) : null,
        )}
        {open === 'create' && (
          <Panel>
            <CreateHouse house={newHouse} onJoin={() => onOpen('join')} />
          </Panel>
        )}
        {open === 'none' && (
          <Panel>
            <WithoutHouse saving={savingNone} onContinue={onNone} />
          </Panel>
        )}
        <View style={{ flexGrow: 1 }} />
        {firstRun && <QuietLink title="Sign out" onPress={onSignOut} />}
      </KeyboardAwareScrollView>
    </View>
  );
}

/** Cards come one by one, and slide together when the others leave. */
function MovingCard({ delay, children }: { delay: number; children: ReactNode }) {
  // Kept in state so that a card holds on to the animations it was mounted with: its `delay` prop
  // drops to 0 once a card opens. A card that returns is mounted again and waits its full delay.
  // With reduced motion the object is empty, and cards come and go at once.
  const [moves] = useState(() =>
    reduceMotion()
      ? {}
      : {
          entering: FadeIn.duration(260).delay(delay),
          exiting: FadeOut.duration(140),
          layout: LinearTransition.springify().damping(spring.damping + 6),
        },
  );
  return <Animated.View {...moves}>{children}</Animated.View>;
}

function Panel({ children }: { children: ReactNode }) {
  // The wait of 120 ms lets the other cards, which fade for 140, be nearly gone before the panel
  // shows. Under reduced motion it appears at once.
  const [entering] = useState(() => (reduceMotion() ? undefined : FadeIn.duration(280).delay(120)));
  return <Animated.View entering={entering}>{children}</Animated.View>;
}

/**
 * The card isn't told which choice it stands for; the caller has already bound that into
 * `onPress`.
 */
type ChoiceCardProps = Omit<Card, 'choice'> & { open: boolean; onPress: () => void };

/**
 * An open card trades its arrow for a cross because the next tap closes it. `aria-expanded` tells
 * a screen reader the same.
 */
const ChoiceCard = ({ title, note, icon, open, onPress }: ChoiceCardProps) => (
  <Press
    label={title}
    accessibilityHint={note}
    aria-expanded={open}
    onPress={onPress}
    style={[styles.card, open && { borderColor: MARIGOLD, backgroundColor: GLASS_RAISED }]}
    pressedStyle={{ opacity: 0.85, transform: [{ scale: 0.985 }] }}
  >
    <View style={[styles.tile, open && { backgroundColor: MARIGOLD }]}>
      <Icon name={icon} size={iconSize.lg} color={open ? BUTTON_INK : INK} />
    </View>
    <View style={{ flex: 1 }}>
      <Text variant="title3" color={INK}>
        {title}
      </Text>
      <Text variant="caption" color={INK_QUIET}>
        {note}
      </Text>
    </View>
    <Icon name={open ? 'close' : 'chevron-forward'} size={iconSize.md} color={INK_QUIET} />
  </Press>
);

const WITHOUT_HOUSE: [IconName, string][] = [
  ['airplane-outline', 'Split a trip with friends'],
  ['people-outline', 'Keep a running tab with anyone'],
  ['home-outline', 'Set up a house any time from Settings'],
];

/**
 * A second step after the card, so one tap on 'Just me for now' saves nothing yet. The parent runs
 * the request and passes its progress back as `saving`.
 */
const WithoutHouse = ({ saving, onContinue }: { saving: boolean; onContinue: () => void }) => (
  <View style={{ gap: space[4] }}>
    <GlassCard style={{ gap: space[3] }}>
      {WITHOUT_HOUSE.map(([icon, text]) => (
        <View key={text} style={{ flexDirection: 'row', alignItems: 'center', gap: space[3] }}>
          <Icon name={icon} size={iconSize.md} color={MARIGOLD} />
          <Text color={INK} style={{ flex: 1 }}>
            {text}
          </Text>
        </View>
      ))}
    </GlassCard>
    <PrimaryButton title="Continue without a house" loading={saving} onPress={onContinue} />
  </View>
);

/**
 * `flexGrow` makes `column` at least as tall as the scroll area. Without it the spacer above 'Sign
 * out' would have no room to fill.
 */
const styles = StyleSheet.create({
  column: { flexGrow: 1, gap: space[3], paddingHorizontal: CANVAS_PAD, paddingTop: space[4] },
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space[4],
    padding: space[4],
    borderWidth: 1,
    borderColor: GLASS_EDGE,
    borderRadius: CARD_RADIUS,
    backgroundColor: GLASS,
  },
  tile: {
    width: 44,
    height: 44,
    borderRadius: 12,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: GLASS_RAISED,
  },
});
