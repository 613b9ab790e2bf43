/*
 * Plays a shared trip at the moment a friend adds an expense: the rows arrive one by one under a
 * counting total, a notice drops in, and the new row lights up briefly. The demo expenses are
 * turned into feed items once, when the module loads, so the list is drawn by the same cell that
 * takes the app's activity items. EveryoneFrame owns the only clock and passes its progress down;
 * Header and AddedNotice keep no time of their own.
 */
import { StyleSheet, View } from 'react-native';
import Animated, { FadeInUp } from 'react-native-reanimated';
import {
  EXPENSES,
  expenseOf,
  personName,
  TRIP_CURRENCY,
  TRIP_DAY,
  TRIP_DAYS,
  TRIP_NAME,
  TRIP_SPAN,
  tripTotal,
} from '@/first-run/demo';
import {
  Appear,
  Counted,
  castShadow,
  Face,
  INK,
  MARIGOLD,
  MoneyFigure,
  money,
  SUNK,
  T,
  useBeats,
  useStill,
  WHITE,
} from '@/first-run/story-kit';
import type { ActivityItem } from '@/money/activity-item';
import { categoryInfo } from '@/money/categories';
import { DayRing } from '@/trips';
import { colors } from '@/ui';
import { TripCover } from '@/ui/icons/trip-cover';
import { ActivityItemCell } from '@/ui/lists/feed';
import { PANEL_W, Panel } from '../../page/panel';
import { faceUrl } from '../../page/sample-face';

/**
 * Beat n is reached at the nth time here. Rows take beats 1 to 4, the notice comes at beat 5
 * (1000), and the highlight lasts from beat 6 to beat 7 (1250 to 1950). A fifth expense would land
 * on the notice's beat, so a longer list needs more times and a renumbered BEAT.
 */
const BEATS = [150, 270, 390, 510, 1000, 1250, 1950];
const BEAT = { row1: 1, toast: 5, flash: 6, flashOff: 7 };
/**
 * Leaves 450 after the last beat, during which the finished list stands still.
 */
export const EVERYONE_SCENE_MS = 2400;

/**
 * Counting starts with the first row at 150 and so ends near 1050, about when the notice appears.
 */
const TOTAL_MS = 900;
const DROP_MS = 220;
/** The rows are drawn smaller than they are in the app, so that their words fit in. */
const LIST_SCALE = 0.85;
/**
 * Divided by the scale so that it comes out as 14 once the list is shrunk: 14 / 0.85 is about
 * 16.5, and 16.5 × 0.85 is 14 again.
 */
const ROW_PAD = 14 / LIST_SCALE;
const WARM = '#FEF6E7';
const ON_FOREST = 'rgba(255,255,255,0.74)';

/**
 * The expense that the notice announces and the highlight marks. It is found by key, so its place
 * in the list may change.
 */
const ADDED = expenseOf('woolworths');
const TOTAL = tripTotal();

const ITEMS: ActivityItem[] = EXPENSES.map(({ key, title, by, cents, sub, category }, index) => {
  const { icon, label } = categoryInfo(category, 'trip');
  // The subtitle is cut at the spaced middle dot into a day and a detail. Without a dot the whole
  // text becomes the day and the detail stays empty; anything after a second dot is dropped.
  const [day = '', detail = ''] = sub.split(' · ');
  return {
    key,
    style: 'expense',
    badge: { icon, label },
    avatar: { id: by, name: personName(by), photoUrl: faceUrl(by) },
    title,
    meta: [
      { label: 'Date', text: day },
      { label: 'Detail', text: detail },
    ],
    a11yLabel: `${title}, ${money(cents)}, paid by ${personName(by)}, ${sub}`,
    amount: { cents, currency: TRIP_CURRENCY },
    dimmed: false,
    separator: index > 0 ? 'hairline' : null,
  };
});

/** A trip's list, to which a friend has just added something. */
export function EveryoneFrame({ paused }: { paused: boolean }) {
  // The highlight sits before the cell inside its row, so the cell's text is painted over it.
  const beat = useBeats(BEATS, paused);
  return (
    <Panel ground={SUNK}>
      <Header counts={beat >= BEAT.row1} />
      <View style={[styles.card, styles.list]}>
        {ITEMS.map((item, index) => (
          <Appear key={item.key} on={beat >= BEAT.row1 + index}>
            {item.key === ADDED.key && (
              <Appear on={beat >= BEAT.flash && beat < BEAT.flashOff} style={styles.flash} />
            )}
            <ActivityItemCell item={item} surface="card" ground={colors.card} />
          </Appear>
        ))}
      </View>
      {beat >= BEAT.toast && <AddedNotice />}
    </Panel>
  );
}

function Header({ counts }: { counts: boolean }) {
  return (
    <View style={[styles.card, styles.header]}>
      <View style={styles.headerRow}>
        <View style={styles.cover}>
          <TripCover cover="mountains" size={20} color={WHITE} strokeWidth={2} />
        </View>
        <View style={{ flex: 1 }}>
          <T size={16} line={20} weight="700" color={WHITE} numberOfLines={1}>
            {TRIP_NAME}
          </T>
          <T size={12} line={16} color={ON_FOREST}>
            {TRIP_SPAN}
          </T>
        </View>
        <View>
          <DayRing progress={TRIP_DAY / TRIP_DAYS} size={44} stroke={4} color={MARIGOLD} track={WHITE} />
          <View style={[StyleSheet.absoluteFill, styles.centred]}>
            <T size={12} line={16} weight="700" color={WHITE}>
              {TRIP_DAY}/{TRIP_DAYS}
            </T>
          </View>
        </View>
      </View>
      <View style={styles.spent}>
        <Counted to={TOTAL} go={counts} ms={TOTAL_MS}>
          {(cents) => (
            <MoneyFigure
              cents={cents}
              size={26}
              line={30}
              track={-0.8}
              color={WHITE}
              faint="dot"
              faintColor="rgba(255,255,255,0.55)"
            />
          )}
        </Counted>
        <T size={12} line={16} color={ON_FOREST}>
          Day {TRIP_DAY} of {TRIP_DAYS}
        </T>
      </View>
    </View>
  );
}

/**
 * Mounted only when its beat comes, because the entering animation plays on mount. When motion is
 * to be still, it gets no animation and is simply there.
 */
function AddedNotice() {
  const still = useStill();
  return (
    <Animated.View entering={still ? undefined : FadeInUp.duration(DROP_MS)} style={styles.noticePlace}>
      <View style={styles.notice}>
        <Face who={ADDED.by} size={26} />
        <T size={13} line={18} weight="600" color={WHITE}>
          {personName(ADDED.by)} added {money(ADDED.cents)}
        </T>
        <T size={12} line={16} color={colors.onInkMuted}>
          just now
        </T>
      </View>
    </Animated.View>
  );
}

/**
 * The list is laid out oversized and then scaled down, so its width, padding and radius are
 * divided by LIST_SCALE. Shrinking from the top left keeps its corner at left 18, top 160, and its
 * drawn width is again the panel less 18 on each side. The undefined right cancels the one from
 * card, leaving width in charge. The highlight's negative insets undo the row padding so that it
 * reaches both edges.
 */
const styles = StyleSheet.create({
  card: { position: 'absolute', left: 18, right: 18, borderRadius: 20 },
  header: { top: 18, gap: 14, padding: 16, backgroundColor: colors.tripDeep },
  headerRow: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  cover: {
    width: 40,
    height: 40,
    borderRadius: 12,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(255,255,255,0.12)',
  },
  centred: { alignItems: 'center', justifyContent: 'center' },
  spent: { flexDirection: 'row', alignItems: 'baseline', justifyContent: 'space-between' },
  list: {
    top: 160,
    right: undefined,
    width: (PANEL_W - 36) / LIST_SCALE,
    paddingHorizontal: ROW_PAD,
    paddingVertical: 9 / LIST_SCALE,
    borderRadius: 20 / LIST_SCALE,
    overflow: 'hidden',
    backgroundColor: WHITE,
    transform: [{ scale: LIST_SCALE }],
    transformOrigin: 'top left',
  },
  flash: {
    position: 'absolute',
    top: 0,
    bottom: 0,
    left: -ROW_PAD,
    right: -ROW_PAD,
    backgroundColor: WARM,
  },
  noticePlace: { position: 'absolute', top: 140, left: 0, right: 0, alignItems: 'center' },
  notice: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    padding: 4,
    paddingRight: 14,
    borderRadius: 999,
    backgroundColor: INK,
    ...castShadow(0.22, 10, 8),
  },
});
