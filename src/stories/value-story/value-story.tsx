/*
 * Plays the value scenes one at a time in a panel, each with its animated frame, a caption and a
 * footer button. `index` picks the scene: button, taps, swipes and screen reader steps change it
 * through `move`, while `AutoAdvance` sets it directly once a scene's time is up. Whatever should
 * halt the story is folded into `paused`, which goes to the frame and the timer alike. Going back
 * from the first scene calls `onExit`, and the button of the last one calls `onDone`.
 */
import { type ComponentType, useState } from 'react';
import { View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import { Crossfade, Cta, Scaled, useStill } from '@/first-run/story-kit';
import { useAppActive } from '@/platform/app-front';
import { hapticSelect } from '@/platform/haptics';
import { useLayer } from '@/platform/layers';
import { isAndroid } from '@/ui';
import { duration } from '@/ui/base/motion';
import { PANEL_H, PANEL_RADIUS, PANEL_W } from '../page/panel';
import { StoryCaption, StoryFrame } from '../page/story-frame';
import { AutoAdvance } from './auto-advance';
import { DAYS_SCENE_MS, DaysHomeFrame } from './scenes/days-home-frame';
import { PERIOD_SCENE_MS, PeriodFrame } from './scenes/period-frame';
import { PERSONAL_SCENE_MS, PersonalFrame } from './scenes/personal-frame';
import { SETTLE_SCENE_MS, SettleFrame } from './scenes/settle-frame';
import { SNAP_SCENE_MS, SnapFrame } from './scenes/snap-frame';
import { type SceneKey, VALUE_SCENES } from './value-scenes';

type ValueStoryProps = {
  /** The pager shows this page. */
  active: boolean;
  /** The story is over, or skipped. */
  onDone: () => void;
  /** Back from the first scene. */
  onExit: () => void;
  /** Coming back from the page after it, the story shows its last scene. */
  enterAtEnd: boolean;
};

/**
 * The `Record` over `SceneKey` makes the type checker ask for a frame whenever a scene is added.
 * `ms` is the time before `REST_MS` is added for the timer.
 */
const FRAMES: Record<SceneKey, { Frame: ComponentType<{ paused: boolean }>; ms: number }> = {
  snap: { Frame: SnapFrame, ms: SNAP_SCENE_MS },
  personal: { Frame: PersonalFrame, ms: PERSONAL_SCENE_MS },
  days: { Frame: DaysHomeFrame, ms: DAYS_SCENE_MS },
  period: { Frame: PeriodFrame, ms: PERIOD_SCENE_MS },
  settle: { Frame: SettleFrame, ms: SETTLE_SCENE_MS },
};
const FADE = { in: duration.slow, out: 180 };
const STILL_FADE = { in: duration.instant, out: 100 };
/** A scene's last picture stays this long. */
const REST_MS = 3000;

const LAST = VALUE_SCENES.length - 1;
/**
 * Either one is enough: a slow drag of 40 points turns the scene, and so does a flick of 20 points
 * at a speed of 500.
 */
const SWIPE = { distance: 36, speed: 450 };
/** A finger that has gone so far up or down means neither a swipe nor a tap. */
const DRIFT = 14;
/**
 * Shared by the tap and the hold, so that a press is one or the other: a shorter one turns the
 * scene, a longer one pauses it.
 */
const HOLD_MS = 220;
/** The part of the picture, from its left edge, where a tap goes back. */
const BACK_ZONE = 0.33;

/** What the app does, told in a few scenes that the viewer steps through. */
export function ValueStory({ active, onDone, onExit, enterAtEnd }: ValueStoryProps) {
  const first = enterAtEnd ? LAST : 0;
  const [index, setIndex] = useState(first);
  const [held, setHeld] = useState(false);
  const [wasActive, setWasActive] = useState(active);
  // State is set while rendering, so React renders again at once, before the children see the old
  // scene. Without the comparison this would loop. The rewind happens on leaving the page, with
  // the `enterAtEnd` of that render.
  if (wasActive !== active) {
    setWasActive(active);
    if (!active) {
      setIndex(first);
      setHeld(false);
    }
  }
  const inFront = useAppActive();
  const fade = useStill() ? STILL_FADE : FADE;
  const paused = held || !inFront || !active;

  // Takes a position that may lie one outside the scenes. With five scenes `LAST` is 4, so
  // `move(5)` ends the story and `move(-1)` leaves it, both without touching `index`.
  const move = (to: number) => {
    if (to < 0) return onExit();
    if (to > LAST) return onDone();
    // Felt only when the viewer moves: `AutoAdvance` sets the index itself and skips this.
    hapticSelect();
    setIndex(to);
  };
  const back = () => move(index - 1);
  /** Only the button ends the story: gestures stop at the last scene. */
  const forward = () => {
    if (index < LAST) move(index + 1);
  };
  /** Steps of a screen reader or the keyboard never leave the story. */
  const step = (on: boolean) => {
    if (on) forward();
    else if (index > 0) back();
  };
  useLayer(active, back);

  // The pan starts after 8 points sideways and gives up after 14 points up or down, which leaves
  // vertical scrolling alone. `runOnJS` is needed because the callbacks set React state.
  const swipe = Gesture.Pan()
    .runOnJS(true)
    .activeOffsetX([-8, 8])
    .failOffsetY([-DRIFT, DRIFT])
    .onEnd(({ translationX, velocityX }) => {
      if (translationX < -SWIPE.distance || velocityX < -SWIPE.speed) forward();
      else if (translationX > SWIPE.distance || velocityX > SWIPE.speed) back();
    });
  // `onFinalize` also runs when the gesture is cancelled, so the story cannot stay paused after
  // the finger is gone.
  const hold = Gesture.LongPress()
    .runOnJS(true)
    .minDuration(HOLD_MS)
    .onStart(() => setHeld(true))
    .onFinalize(() => setHeld(false));
  // Needs the drawn width, scale included, because `x` is measured in the view as it is on screen.
  // At a width of 300, a tap left of 99 goes back and any other goes forward.
  const tapOn = (width: number) =>
    Gesture.Tap()
      .runOnJS(true)
      .maxDuration(HOLD_MS)
      .maxDistance(DRIFT)
      .onEnd(({ x }) => (x < width * BACK_ZONE ? back() : forward()));

  // The `!` rests on `index` staying between 0 and `LAST`, which `move` and the condition around
  // `AutoAdvance` see to.
  const scene = VALUE_SCENES[index]!;
  const { Frame, ms } = FRAMES[scene.key];
  return (
    <GestureDetector gesture={swipe} touchAction="pan-y">
      <View style={{ flex: 1 }}>
        <StoryFrame
          onBack={back}
          onSkip={onDone}
          footer={<Cta label={scene.button} onPress={() => move(index + 1)} />}
        >
          {(scale) => (
            <>
              <GestureDetector gesture={Gesture.Exclusive(hold, tapOn(PANEL_W * scale))} touchAction="pan-y">
                <View
                  accessible
                  accessibilityRole="adjustable"
                  aria-label={scene.picture}
                  aria-valuetext={`${index + 1} of ${VALUE_SCENES.length}`}
                  accessibilityActions={[{ name: 'increment' }, { name: 'decrement' }]}
                  onAccessibilityAction={({ nativeEvent }) => step(nativeEvent.actionName === 'increment')}
                  {...browserSteps(step, index)}
                  style={{
                    alignSelf: 'center',
                    width: PANEL_W * scale,
                    height: PANEL_H * scale,
                    borderRadius: PANEL_RADIUS * scale,
                  }}
                >
                  <Crossfade text={`${scene.key} ${active}`} ms={fade}>
                    {active && (
                      <Scaled w={PANEL_W} h={PANEL_H} scale={scale}>
                        <Frame paused={paused} />
                      </Scaled>
                    )}
                  </Crossfade>
                </View>
              </GestureDetector>
              <Crossfade text={scene.key} ms={fade}>
                <StoryCaption title={scene.title} body={scene.body} />
              </Crossfade>
            </>
          )}
        </StoryFrame>
        {active && index < LAST && (
          <AutoAdvance key={scene.key} ms={ms + REST_MS} paused={paused} onOver={() => setIndex(index + 1)} />
        )}
      </View>
    </GestureDetector>
  );
}

/** Browsers know no steps for screen readers: there the keyboard turns the scenes. */
function browserSteps(step: (on: boolean) => void, index: number) {
  // Spreading null adds no props, so Android keeps just the accessibility actions.
  if (isAndroid) return null;
  return {
    tabIndex: 0 as const,
    'aria-valuenow': index + 1,
    'aria-valuemin': 1,
    'aria-valuemax': VALUE_SCENES.length,
    onKeyDown(event: { key: string; preventDefault: () => void }) {
      const on = event.key === 'ArrowRight' || event.key === 'ArrowUp';
      // Other keys leave before `preventDefault`, so that Tab, for one, still moves the focus. For
      // the arrows it keeps the page from scrolling.
      if (!on && event.key !== 'ArrowLeft' && event.key !== 'ArrowDown') return;
      event.preventDefault();
      step(on);
    },
  };
}
