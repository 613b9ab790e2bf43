import { useCallback, useContext, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAnimatedStyle } from 'react-native-reanimated';
import { hapticSelect } from '@/platform/haptics';
import { colors, MAX_FONT_SCALE_TIGHT, radius, space, type } from '@/ui';
import { alpha } from '@/ui/base/palette';
import { Press } from '@/ui/controls/press';
import { SkeletonHero } from '@/ui/skeletons';
import { BalanceLine, LINE_PAD, lineSpans } from './balance-line';
import { type BalanceTarget, type BalanceView, balanceHref } from './balance-views';
import { CardGround, inkOn } from './card-ground';
import { CardInk, INK, inkAt } from './card-ink';
import { type LineFit, lineFit } from './line-fit';
import { lineSegments } from './line-words';
import { MovingText } from './moving-text';
import { NamePill, NameText } from './name-pill';
import { PopInMoney } from './pop-in-money';
import { ShimmerLine } from './shimmer-line';
import { useViewSwitch } from './use-view-switch';

type BalanceCardProps = {
  views: readonly BalanceView[];
  /** The view to begin with. */
  initialKey: string | null;
  /** Hears of each view that the user switches to. */
  onChange: (key: string) => void;
  onOpen: (target: BalanceTarget) => void;
  booting: boolean;
};

/** Of a card's content with one line, so that nothing below moves when it arrives. */
const USUAL_HEIGHT = 119;

/** Where the user stands: one balance at a time, with the way to the next one and to the page behind it. */
export function BalanceCard({ views, initialKey, onChange, onOpen, booting }: BalanceCardProps) {
  const { sizes, note } = useSizes();
  const widthOf = (key: string) => sizes[`name ${key}`];
  const { view, switchView, ...label } = useViewSwitch({ views, initialKey, booting, widthOf, onChange });
  const [pressed, setPressed] = useState(false);
  const target = view && balanceHref(view);
  const several = views.length > 1;
  const fitOf = (measured: BalanceView) => fitIn(sizes, measured);

  return (
    <CardGround kind={view?.kind ?? 'overall'} pressed={pressed}>
      {view && target && (
        <Press
          label={opens(view)}
          accessibilityHint="Opens this balance's page"
          onPress={() => {
            hapticSelect();
            onOpen(target);
          }}
          onPressIn={() => setPressed(true)}
          onPressOut={() => setPressed(false)}
          // The card would cut off a focus ring around it, and the page's dark one can't be seen on most cards.
          style={[StyleSheet.absoluteFill, styles.inside, { outlineColor: INK.text[inkOn(view.kind)] }]}
        />
      )}
      {view ? (
        <View
          // In a browser an inline style can't say it.
          pointerEvents="box-none"
          style={{ alignItems: 'center', gap: space[2] }}
        >
          <Figure view={view} />
          <NamePill
            {...label}
            label={view.label}
            width={widthOf(view.key)}
            onSwitch={several ? switchView : undefined}
          />
          <View
            onLayout={({ nativeEvent }) => note('available', Math.floor(nativeEvent.layout.width))}
            style={{
              alignSelf: 'stretch',
              minHeight: Math.max(0, ...views.map(({ key }) => sizes[`height ${key}`] ?? 0)),
              pointerEvents: 'none',
            }}
          >
            <BalanceLine view={view} fit={fitOf(view)} />
          </View>
          <Measures views={views} several={several} fitOf={fitOf} note={note} />
        </View>
      ) : (
        <View style={{ minHeight: USUAL_HEIGHT, justifyContent: 'center' }}>
          <SkeletonHero ink={alpha(colors.onNavy, 0.22)} />
        </View>
      )}
    </CardGround>
  );
}

function opens({ kind, label }: BalanceView): string {
  if (kind === 'trip') return `${label} balance. Opens ${label}`;
  return `${label}. Opens ${kind === 'house' ? 'Activity' : 'Friends'}`;
}

function Figure({ view }: { view: BalanceView }) {
  const ink = useContext(CardInk);
  const color = useAnimatedStyle(() => ({ color: inkAt(INK.text, ink?.value ?? 0) }));
  const figure = (
    <PopInMoney cents={view.cents} currency={view.currency} color={INK.text} faint={INK.faint} signed />
  );
  if (!view.hero) return <View style={{ alignSelf: 'stretch', pointerEvents: 'none' }}>{figure}</View>;
  return (
    <View style={{ alignSelf: 'stretch', pointerEvents: 'none' }}>
      <View aria-hidden style={{ opacity: 0 }}>
        {figure}
      </View>
      <View style={[StyleSheet.absoluteFill, { justifyContent: 'center' }]}>
        <MovingText
          numberOfLines={1}
          adjustsFontSizeToFit
          maxFontSizeMultiplier={MAX_FONT_SCALE_TIGHT}
          style={[type.title1, { textAlign: 'center' }, color]}
        >
          {view.hero}
        </MovingText>
      </View>
    </View>
  );
}

type Sizes = Readonly<Record<string, number>>;
type Note = (name: string, size: number) => void;

function useSizes() {
  const [sizes, setSizes] = useState<Sizes>({});
  const note = useCallback<Note>(
    (name, size) => setSizes((known) => (known[name] === size ? known : { ...known, [name]: size })),
    [],
  );
  return { sizes, note };
}

function fitIn(sizes: Sizes, { key, line }: BalanceView): LineFit | null {
  const whole = sizes[`line ${key}`] ?? 0;
  const { length } = lineSegments(lineSpans(line));
  const segments = Array.from({ length }, (_, index) => sizes[`segment ${key} ${index}`] ?? Number.NaN);
  return lineFit(whole, length > 1 ? segments : [whole], (sizes.available ?? 0) - 2 * LINE_PAD);
}

type MeasuresProps = {
  views: readonly BalanceView[];
  several: boolean;
  fitOf: (view: BalanceView) => LineFit | null;
  note: Note;
};

/** Draws all views out of sight, so that switching has nothing left to measure. */
function Measures({ views, several, fitOf, note }: MeasuresProps) {
  const width = (name: string) => ({
    onLayout: ({ nativeEvent }: { nativeEvent: { layout: { width: number } } }) =>
      note(name, Math.ceil(nativeEvent.layout.width)),
    style: styles.own,
  });
  return (
    <View aria-hidden style={styles.hidden}>
      {views.map((view) => {
        const spans = lineSpans(view.line);
        const segments = lineSegments(spans);
        return (
          <View key={view.key}>
            <View style={styles.wide}>
              <View {...width(`name ${view.key}`)}>
                <NameText label={view.label} gap={several} />
              </View>
              <View {...width(`line ${view.key}`)}>
                <ShimmerLine spans={spans} still oneLine />
              </View>
              {segments.length > 1 &&
                segments.map((segment, index) => (
                  // biome-ignore lint/suspicious/noArrayIndexKey: a segment is known by its place in the line.
                  <View key={index} {...width(`segment ${view.key} ${index}`)}>
                    <ShimmerLine spans={segment} still oneLine />
                  </View>
                ))}
            </View>
            <View
              onLayout={({ nativeEvent }) => note(`height ${view.key}`, Math.ceil(nativeEvent.layout.height))}
            >
              <BalanceLine view={view} fit={fitOf(view)} still />
            </View>
          </View>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  inside: { borderRadius: radius.lg, outlineOffset: -6 },
  hidden: { position: 'absolute', top: 0, left: 0, right: 0, opacity: 0, pointerEvents: 'none' },
  /** So wide that nothing wraps. */
  wide: { width: 4000 },
  own: { alignSelf: 'flex-start' },
});
