/*
 * Draws a picture of a phone's lock screen, with a date, a clock and two sample banners that come
 * in one after the other. All of it is fixed text, with nothing read from the session, and the
 * outer view hides the whole picture from screen readers.
 */
import { StyleSheet, View } from 'react-native';
import { Enter } from '@/first-run/setup-chrome';
import { INK, MARIGOLD, MUTED, NAVY, T, WHITE } from '@/first-run/story-kit';
import { HoviIcon } from '@/ui/icons/hovi-icon';

/**
 * The title is also the React key, so titles must differ. The delays, 160 and 340, start the
 * second banner 180 after the first.
 */
const BANNERS = [
  {
    title: 'Tavi paid you $43.10',
    time: 'now',
    body: 'Tick it off once it lands.',
    ground: WHITE,
    delay: 160,
  },
  {
    title: 'Kelu added Coles · $74.31',
    time: '2m ago',
    body: 'Your share is $19.53.',
    ground: '#E6E7EA',
    delay: 340,
  },
];

/** What notifications look like on a phone that lies on the table. */
export const LockScreen = () => (
  <View aria-hidden importantForAccessibility="no-hide-descendants" style={styles.phone}>
    <T size={13} line={18} weight="500" color="rgba(255,255,255,0.7)">
      Sunday 12 October
    </T>
    <T size={64} line={70} weight="600" track={-2} color={WHITE}>
      9:41
    </T>
    <View style={{ alignSelf: 'stretch', marginTop: 16, gap: 8 }}>
      {BANNERS.map(({ title, time, body, ground, delay }) => (
        <Enter key={title} delay={delay} style={[styles.banner, { backgroundColor: ground }]}>
          <View style={styles.tile}>
            <HoviIcon name="hovi-brand" size={20} color={INK} />
          </View>
          <View style={{ flex: 1 }}>
            <View style={{ flexDirection: 'row', gap: 8 }}>
              <T
                size={14}
                line={19}
                weight="700"
                numberOfLines={1}
                adjustsFontSizeToFit
                minimumFontScale={0.7}
                style={{ flex: 1 }}
              >
                {title}
              </T>
              <T size={12} line={19} color={MUTED}>
                {time}
              </T>
            </View>
            <T size={13} line={18} color={MUTED} numberOfLines={1}>
              {body}
            </T>
          </View>
        </Enter>
      ))}
      <View style={styles.more} />
    </View>
  </View>
);

/**
 * `more` is pulled up by its own height of 40. After the gap of 8 its top lies 32 above the second
 * banner's lower edge, and the shift of 12 makes that 20, so its other 20 reach out below. The
 * layout ends 16 below the banner, where `overflow: 'hidden'` crops the last 4. The `zIndex` on
 * the banners keeps the strip behind them.
 */
const styles = StyleSheet.create({
  phone: {
    alignItems: 'center',
    overflow: 'hidden',
    paddingTop: 24,
    paddingHorizontal: 14,
    borderRadius: 28,
    backgroundColor: NAVY,
  },
  banner: { flexDirection: 'row', alignItems: 'center', gap: 10, padding: 12, borderRadius: 18, zIndex: 1 },
  tile: {
    width: 34,
    height: 34,
    borderRadius: 9,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: MARIGOLD,
  },
  /** The next banners, under the second one. */
  more: {
    height: 40,
    marginTop: -40,
    marginHorizontal: 12,
    marginBottom: 8,
    borderRadius: 18,
    backgroundColor: 'rgba(255,255,255,0.3)',
    transform: [{ translateY: 12 }],
  },
});
