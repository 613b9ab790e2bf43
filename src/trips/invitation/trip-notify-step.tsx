/*
 * Shows a drawn lock screen with three sample notifications and, below it, the choice of whether
 * to have such messages. The samples are put together once, when the module loads, from the demo
 * expenses of the first run, and `LockScreen` lays them out. `TripNotifyStep` leaves the saving to
 * `useFinish`: each button hands it one of three answers, and `onSaved` then frees the buttons and
 * calls `onDone`. Moving to the next step is up to the caller.
 */
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useSession } from '@/core/session/session-provider';
import {
  CALTEX_SHARE_CENTS,
  expenseOf,
  personName,
  TRIP_NAME,
  WOOLWORTHS_SHARE_CENTS,
} from '@/first-run/demo';
import { defaultNotifications, useFinish } from '@/first-run/flow';
import { Enter, PAGE, SIDE, TurnOnNotifications } from '@/first-run/setup-chrome';
import { Cta, castShadow, FAINT, MARIGOLD, MUTED, money, NAVY, T, WHITE } from '@/first-run/story-kit';
import { Press } from '@/ui/controls/press';
import { HoviIcon } from '@/ui/icons/hovi-icon';
import { useToastsAbove } from '@/ui/toasts';
import { TRIP_WASH } from './looks';

/**
 * Titles, sums and the number of people come from the demo expenses, but the shares in the texts
 * are constants of their own. Whoever changes a demo expense has to see that its share still fits.
 */
const FUEL = expenseOf('caltex');
const SHOP = expenseOf('woolworths');

/** The older, the lower, narrower and fainter. */
const SAMPLES = [
  {
    title: `${personName('lunda')} added ${FUEL.title}`,
    time: '2h',
    body: `${money(FUEL.cents)} fuel, split ${FUEL.between.length} ways. Your share is ${money(CALTEX_SHARE_CENTS)}.`,
    top: 280,
    inset: 26,
    opacity: 0.55,
    delay: 520,
  },
  {
    title: `${personName('kelu')} in ${TRIP_NAME}`,
    time: '9m',
    body: 'Bus to Perisher leaves at 8:15. Don’t be late!',
    top: 184,
    inset: 18,
    opacity: 0.85,
    delay: 340,
  },
  {
    title: `${personName('tavi')} added ${SHOP.short}`,
    time: 'now',
    body: `${money(SHOP.cents)} shop. Your share is ${money(WOOLWORTHS_SHARE_CENTS)}.`,
    top: 96,
    inset: 12,
    opacity: 1,
    delay: 160,
  },
];

/** Shows a trip's new guest what notifications tell, and asks whether they want them. */
export function TripNotifyStep({ onDone }: { onDone: () => void }) {
  // The top inset goes into the scrolled content, and the lock screen starts 8 below it. The foot
  // keeps at least 20, plus 14: an inset of 34 gives 48, none gives 34.
  const { bottom, top } = useSafeAreaInsets();
  const toastsAbove = useToastsAbove();
  const { profile } = useSession();
  // `asks` chooses between two buttons and a lone "Continue", which answers 'as-is'. `busy` is
  // null while nothing is under way; any other value disables both buttons, so that no second
  // answer follows while the first is running, but the upper one shows as loading for 'on' alone.
  const { asks, busy, free, finish } = useFinish({
    houseId: null,
    prefs: defaultNotifications(profile),
    // The step stays where it is while `asked` is pending. `free` comes before `onDone`, which may
    // take this component off the screen. Were `asked` to reject, neither would run.
    onSaved: async (asked) => {
      await asked;
      free();
      onDone();
    },
  });
  return (
    <ScrollView
      alwaysBounceVertical={false}
      showsVerticalScrollIndicator={false}
      style={{ backgroundColor: PAGE }}
      contentContainerStyle={{ flexGrow: 1, paddingTop: top + 8 }}
    >
      <LockScreen />
      <Enter delay={640} style={{ marginTop: 30, marginHorizontal: 24 }}>
        <T size={30} line={34} weight="700" track={-1.2} grows accessibilityRole="header">
          Know when the trip moves.
        </T>
        <T size={15} line={22} color={MUTED} grows>
          Only things that involve you. Offers stay off unless you turn them on.
        </T>
      </Enter>
      <View style={{ flex: 1, minHeight: 16 }} />
      <View
        onLayout={toastsAbove}
        style={{ gap: 6, marginHorizontal: SIDE, paddingBottom: Math.max(bottom, 20) + 14 }}
      >
        {asks ? (
          <>
            <TurnOnNotifications
              loading={busy === 'on'}
              disabled={busy !== null}
              onPress={() => void finish('on')}
            />
            <Press
              label="Not now"
              disabled={busy !== null}
              onPress={() => void finish('later')}
              style={[styles.notNow, busy !== null && { opacity: 0.4 }]}
              pressedStyle={{ opacity: 0.5 }}
            >
              <T size={15} line={20} weight="500" color={MUTED} grows>
                Not now
              </T>
            </Press>
          </>
        ) : (
          <Cta label="Continue" loading={busy !== null} onPress={() => void finish('as-is')} />
        )}
      </View>
    </ScrollView>
  );
}

/**
 * Decoration, and hidden from screen readers. The clock ends at 84, after a padding of 24 and a
 * line of 60, and the newest card begins at 96. `SAMPLES` runs from the oldest to the newest, so
 * where cards overlap the newer one lies on top, while the delays run the other way: the newest
 * comes first, at 160, and the oldest last, at 520. The titles serve as keys and must differ.
 */
const LockScreen = () => (
  <View aria-hidden importantForAccessibility="no-hide-descendants" style={styles.phone}>
    <T size={56} line={60} track={-2} color="rgba(31,74,62,0.35)">
      7:42
    </T>
    {SAMPLES.map(({ title, time, body, top, inset, opacity, delay }) => (
      <Enter key={title} delay={delay} style={{ position: 'absolute', top, left: inset, right: inset }}>
        <View style={[styles.sample, castShadow(0.1, 12, 8), { opacity }]}>
          <View style={styles.brand}>
            <HoviIcon name="hovi-brand" size={22} color={MARIGOLD} />
          </View>
          <View style={{ flex: 1 }}>
            <View style={{ flexDirection: 'row', gap: 8 }}>
              <T size={13} line={18} weight="700" numberOfLines={1} style={{ flex: 1 }}>
                {title}
              </T>
              <T size={13} line={18} color={FAINT}>
                {time}
              </T>
            </View>
            <T size={14} line={19} numberOfLines={2}>
              {body}
            </T>
          </View>
        </View>
      </Enter>
    ))}
  </View>
);

/**
 * The height of 400 belongs with the `top` values in `SAMPLES`: the lowest card starts at 280 and
 * has at most 120 left, and `overflow` cuts off what goes beyond. A further card needs both looked
 * at.
 */
const styles = StyleSheet.create({
  phone: {
    alignItems: 'center',
    height: 400,
    flexShrink: 1,
    overflow: 'hidden',
    marginHorizontal: SIDE,
    paddingTop: 24,
    borderRadius: 32,
    backgroundColor: TRIP_WASH,
  },
  sample: { flexDirection: 'row', gap: 12, padding: 14, borderRadius: 20, backgroundColor: WHITE },
  brand: {
    width: 38,
    height: 38,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 10,
    backgroundColor: NAVY,
  },
  notNow: { minHeight: 44, alignItems: 'center', justifyContent: 'center' },
});
