import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { castShadow, MUTED, Scaled, T, WHITE } from '@/first-run/story-kit';
import { useToastsAbove } from '@/ui/toasts';
import { OverflowScroll, useRoom } from './overflow-scroll';
import { PANEL_RADIUS, Picture, SMALLEST_SCALE } from './panel';

/** The size that the opening pictures are laid out at. */
const FRAME = { width: 366, height: 470 };
const INSET = 12;

type OpeningPageProps = {
  /** What a screen reader says of the picture. */
  picture: string;
  ground: string;
  eyebrow: string;
  eyebrowColor: string;
  title: string;
  body: string;
  /** The ways on. */
  footer: ReactNode;
  /** The picture, drawn once the room for it is known. */
  children: (scale: number) => ReactNode;
};

/** The first page of an introduction: a large picture up to the top of the screen, what it is about, the ways on. */
export function OpeningPage(props: OpeningPageProps) {
  const { picture, ground, eyebrow, eyebrowColor, title, body, footer, children } = props;
  const { bottom } = useSafeAreaInsets();
  const toastsAbove = useToastsAbove();
  const { room, onLayout } = useRoom();
  const scale =
    room && Math.max(SMALLEST_SCALE, Math.min(room.width / FRAME.width, room.height / FRAME.height));

  return (
    <View style={styles.page}>
      <OverflowScroll>
        <View onLayout={onLayout} style={styles.area}>
          {scale && (
            <View accessible role="img" aria-label={picture} style={styles.frame}>
              <Scaled w={FRAME.width} h={FRAME.height} scale={scale}>
                <Picture style={[styles.picture, { backgroundColor: ground }]}>{children(scale)}</Picture>
              </Scaled>
            </View>
          )}
        </View>
        <View style={styles.words}>
          <T size={11} line={14} weight="600" track={0.6} color={eyebrowColor} grows>
            {eyebrow}
          </T>
          <T size={34} line={38} weight="700" track={-1.4} grows role="heading" style={{ marginTop: 10 }}>
            {title}
          </T>
          <T size={15} line={22} color={MUTED} grows style={{ marginTop: 12 }}>
            {body}
          </T>
        </View>
      </OverflowScroll>
      <View onLayout={toastsAbove} style={[styles.footer, { paddingBottom: Math.max(bottom, 20) }]}>
        {footer}
      </View>
    </View>
  );
}

type CornerTileProps = {
  scale: number;
  /** Where it stands as long as the status bar leaves it free. */
  top: number;
  color: string;
  children: ReactNode;
};

/** The small square in the corner of an opening picture, clear of the status bar. */
export function CornerTile({ scale, top, color, children }: CornerTileProps) {
  const safe = useSafeAreaInsets();
  const clear = (safe.top - 8) / scale;
  return <View style={[styles.tile, { top: Math.max(top, clear), backgroundColor: color }]}>{children}</View>;
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: WHITE },
  area: { flexGrow: 1, minHeight: FRAME.height * SMALLEST_SCALE, marginTop: INSET, marginHorizontal: INSET },
  // Out of the flow, or the picture would keep its area from shrinking.
  frame: { position: 'absolute', top: 0, alignSelf: 'center' },
  picture: { ...FRAME, borderRadius: PANEL_RADIUS, overflow: 'hidden' },
  words: { marginTop: 28, marginHorizontal: 24 },
  footer: { marginTop: 24, marginHorizontal: 20 },
  tile: {
    position: 'absolute',
    left: 18,
    width: 44,
    height: 44,
    borderRadius: 12,
    alignItems: 'center',
    justifyContent: 'center',
    ...castShadow(0.18, 12, 8),
  },
});
