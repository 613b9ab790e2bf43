import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { BACK, EDGE, Glyph24, INK, MUTED, T, WHITE } from '@/first-run/story-kit';
import { Press } from '@/ui/controls/press';
import { useToastsAbove } from '@/ui/toasts';
import { OverflowScroll } from './overflow-scroll';
import { PANEL_H, PANEL_W, SMALLEST_SCALE } from './panel';

const CAPTION_GAP = 28;
/** Two lines of title, and three of text on the narrowest phones. */
const CAPTION_HEIGHT = 142;
const PAD = 20;
/** Above and below the panel and its caption. */
const GAP = 16;

type StoryFrameProps = {
  onBack: () => void;
  onSkip?: () => void;
  /** The ways on, at the foot of the page. */
  footer: ReactNode;
  /** The panel and its caption, drawn once the room for them is known. */
  children: (scale: number) => ReactNode;
};

/** A page of a story: a top bar, a panel as large as the screen allows over its caption, and the buttons. */
export function StoryFrame({ onBack, onSkip, footer, children }: StoryFrameProps) {
  const safe = useSafeAreaInsets();
  const toastsAbove = useToastsAbove();
  return (
    <View style={[styles.page, { paddingTop: safe.top + 8 }]}>
      <View style={styles.top}>
        <Press label="Back" reach={4} style={styles.back} pressedStyle={styles.pressed} onPress={onBack}>
          <Glyph24 d={BACK} size={20} color={INK} />
        </Press>
        {onSkip && (
          <Press label="Skip" reach={8} style={styles.skip} onPress={onSkip}>
            <T size={15} line={20} weight="500" color={MUTED} grows>
              Skip
            </T>
          </Press>
        )}
      </View>
      <OverflowScroll contentStyle={styles.content}>
        {(room) => children(panelScale(room.width - 2 * PAD, room.height - 2 * GAP))}
      </OverflowScroll>
      <View onLayout={toastsAbove} style={[styles.footer, { paddingBottom: Math.max(safe.bottom, 20) }]}>
        {footer}
      </View>
    </View>
  );
}

/** How large the panel is drawn, so that its caption has its place below it. */
const panelScale = (width: number, height: number) =>
  Math.max(SMALLEST_SCALE, Math.min(width / PANEL_W, (height - CAPTION_GAP - CAPTION_HEIGHT) / PANEL_H));

export const StoryCaption = ({ title, body }: { title: string; body: string }) => (
  <View style={styles.caption}>
    <T size={30} line={34} weight="700" track={-1.2} grows role="heading">
      {title}
    </T>
    <T size={15} line={22} color={MUTED} grows>
      {body}
    </T>
  </View>
);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: WHITE },
  top: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', marginHorizontal: PAD },
  back: {
    width: 44,
    height: 44,
    borderRadius: 22,
    borderWidth: 1,
    borderColor: EDGE,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: WHITE,
  },
  pressed: { transform: [{ scale: 0.98 }] },
  skip: { paddingVertical: 12 },
  // The gaps are part of what scrolls: it would cut off the ring around a focused panel, and a caption that is a
  // little too long may run into the lower one.
  content: { paddingTop: GAP, paddingHorizontal: PAD },
  footer: { marginHorizontal: PAD },
  caption: { minHeight: CAPTION_HEIGHT, gap: 8, marginTop: CAPTION_GAP, paddingHorizontal: 4 },
});
