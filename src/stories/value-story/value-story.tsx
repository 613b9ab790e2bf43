import { useEffect, useRef, useState } from 'react';
import { BackHandler, ScrollView, StyleSheet, View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { hapticSelect } from '@/platform/haptics';
import { Press } from '@/ui/press';
import {
  BACK,
  Cta,
  EDGE,
  Face,
  Glyph24,
  HAIRLINE,
  INK,
  MoneyFigure,
  MUTED,
  SUNK,
  T,
  WHITE,
} from '@/welcome/story-kit';
import { AutoAdvance } from './auto-advance';
import { VALUE_SCENES, type ValueScene } from './value-scenes';

export type ValueStoryProps = {
  /** The pager shows this page. */
  active: boolean;
  /** The story is over, or skipped. */
  onDone: () => void;
  /** Back from the first scene. */
  onExit: () => void;
  /** Coming back from the page after it, the story shows its last scene. */
  enterAtEnd: boolean;
};

const LAST = VALUE_SCENES.length - 1;
const SWIPE = { distance: 36, speed: 450 };
const HOLD_MS = 220;
/** The part of the picture, from its left edge, where a tap goes back. */
const BACK_ZONE = 0.33;

/** What the app does, told in a few scenes that the viewer steps through. */
export function ValueStory({ active, onDone, onExit, enterAtEnd }: ValueStoryProps) {
  const safe = useSafeAreaInsets();
  const first = enterAtEnd ? LAST : 0;
  const [index, setIndex] = useState(first);
  const [wasActive, setWasActive] = useState(active);
  if (wasActive !== active) {
    setWasActive(active);
    if (!active) setIndex(first);
  }

  const move = (to: number) => {
    if (to < 0) return onExit();
    if (to > LAST) return onDone();
    hapticSelect();
    setIndex(to);
  };
  /** Only the button ends the story: gestures stop at the last scene. */
  const forward = () => {
    if (index < LAST) move(index + 1);
  };
  const [held, setHeld] = useState(false);
  const stageWidth = useRef(350);
  const swipe = Gesture.Pan()
    .runOnJS(true)
    .activeOffsetX([-8, 8])
    .failOffsetY([-14, 14])
    .onEnd(({ translationX, velocityX }) => {
      if (translationX < -SWIPE.distance || velocityX < -SWIPE.speed) forward();
      else if (translationX > SWIPE.distance || velocityX > SWIPE.speed) move(index - 1);
    });
  const hold = Gesture.LongPress()
    .runOnJS(true)
    .minDuration(HOLD_MS)
    .onStart(() => setHeld(true))
    .onFinalize(() => setHeld(false));
  const tap = Gesture.Tap()
    .runOnJS(true)
    .maxDuration(HOLD_MS)
    .onEnd(({ x }) => (x < stageWidth.current * BACK_ZONE ? move(index - 1) : forward()));
  const back = useRef(() => {});
  useEffect(() => {
    back.current = () => move(index - 1);
  });
  useEffect(() => {
    if (!active) return;
    const pressed = BackHandler.addEventListener('hardwareBackPress', () => {
      back.current();
      return true;
    });
    return () => pressed.remove();
  }, [active]);

  const scene = VALUE_SCENES[index];
  if (!scene) return null;
  return (
    <GestureDetector gesture={swipe} touchAction="pan-y">
      <View style={[styles.screen, { paddingTop: safe.top + 8, paddingBottom: Math.max(safe.bottom, 20) }]}>
        <View style={styles.top}>
          <Press label="Back" reach={4} style={styles.back} onPress={() => move(index - 1)}>
            <Glyph24 d={BACK} size={20} color={INK} />
          </Press>
          <Press label="Skip" reach={8} style={styles.skip} onPress={onDone}>
            <T size={15} line={20} weight="500" color={MUTED} grows>
              Skip
            </T>
          </Press>
        </View>
        <ScrollView key={scene.key} style={styles.middle} contentContainerStyle={styles.content}>
          <GestureDetector gesture={Gesture.Exclusive(hold, tap)} touchAction="pan-y">
            <View
              style={styles.picture}
              onLayout={({ nativeEvent }) => {
                stageWidth.current = nativeEvent.layout.width;
              }}
            >
              <Picture scene={scene} />
            </View>
          </GestureDetector>
          <View style={styles.caption}>
            <T size={30} line={34} weight="700" track={-1.2} grows role="heading">
              {scene.title}
            </T>
            <T size={15} line={22} color={MUTED} grows>
              {scene.body}
            </T>
          </View>
        </ScrollView>
        <Cta label={scene.button} onPress={() => move(index + 1)} />
        {active && index < LAST && (
          <AutoAdvance
            key={`${scene.key}-time`}
            ms={scene.ms}
            held={held}
            onOver={() => setIndex(index + 1)}
          />
        )}
      </View>
    </GestureDetector>
  );
}

function Picture({ scene }: { scene: ValueScene }) {
  return (
    <View role="img" aria-label={scene.picture} accessible style={styles.stage}>
      <View style={styles.card}>
        <T size={15} weight="600">
          {scene.heading}
        </T>
        <T size={13} color={MUTED}>
          {scene.note}
        </T>
        <MoneyFigure cents={scene.total} size={36} line={46} track={-1} />
        {scene.rows.map(({ key, face, text, cents }) => (
          <View key={key} style={styles.row}>
            {face && <Face who={face} size={28} />}
            <T size={14} numberOfLines={1} style={styles.rowText}>
              {text}
            </T>
            <MoneyFigure cents={cents} size={14} weight="600" faint="none" />
          </View>
        ))}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, gap: 16, paddingHorizontal: 20, backgroundColor: WHITE },
  top: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  back: {
    width: 44,
    height: 44,
    borderRadius: 22,
    borderWidth: 1,
    borderColor: EDGE,
    alignItems: 'center',
    justifyContent: 'center',
  },
  skip: { paddingVertical: 12 },
  middle: { flex: 1 },
  content: { flexGrow: 1, gap: 28 },
  picture: { flexGrow: 1 },
  stage: { flexGrow: 1, justifyContent: 'center', padding: 20, borderRadius: 28, backgroundColor: SUNK },
  card: { padding: 20, borderRadius: 20, backgroundColor: WHITE },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    minHeight: 44,
    borderTopWidth: 1,
    borderTopColor: HAIRLINE,
  },
  rowText: { flex: 1 },
  caption: { minHeight: 130, gap: 8, paddingHorizontal: 4 },
});
