/*
 * Draws a page's top bar: a back button on the left, a title with an optional leading piece in the
 * middle, and actions on the right. The side slots share one width, and the title region takes
 * what is left. While it is laid out, `useTitleLayout` collects the boxes of the nested pieces and
 * turns them into header coordinates for `onTitleLayout`, from which a caller can work out where
 * something should land in the bar. The bar pads itself by the safe area's top inset, and the
 * reported positions include that inset.
 */
import { StatusBar } from 'expo-status-bar';
import { type ComponentProps, type ReactNode, useCallback, useContext, useRef } from 'react';
import {
  type LayoutChangeEvent,
  type LayoutRectangle,
  type StyleProp,
  View,
  type ViewStyle,
} from 'react-native';
import Animated from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { TightText } from '../base/font-scale';
import { hasContent } from '../base/has-content';
import { InSightContext } from '../base/in-front';
import { colors, space } from '../base/tokens';
import type { IconName } from '../icons/icon';
import { Text } from '../text/text';
import { BackButton, HeaderIconButton, type HeaderVariant } from './header-buttons';
import { HeaderEnd } from './header-end';
import {
  HEADER_EDGE,
  HEADER_LEADING_GAP,
  HEADER_ROW,
  HEADER_SLOT_GAP,
  headerSlotWidth,
} from './header-metrics';

export type HeaderAction = {
  /**
   * The whole action is spread into its button, with `label` also serving as the React key, so two
   * equal labels in one header would clash.
   */
  icon: IconName;
  /** Spoken; each action of a header has its own. */
  label: string;
  onPress: () => void;
  disabled?: boolean;
  dot?: boolean;
};

/** Where the title stands, from the top left of the header, above the system bar's band. */
export type TitleLayout = {
  /**
   * Missing if the header has no leading piece, and also in a report that goes out before that
   * piece has been laid out.
   */
  leading?: LayoutRectangle;
  title: LayoutRectangle;
  /**
   * The space between the two side slots, which the title may use only in part.
   */
  region: LayoutRectangle;
};

type AppHeaderProps = {
  title?: ReactNode;
  /** Just before the title, a face or a letter. */
  leading?: ReactNode;
  leadingGap?: number;
  /**
   * More actions widen both slots, not just the right one, and so narrow the title's region from
   * both sides.
   */
  actions?: readonly HeaderAction[];
  showBack?: boolean;
  onBack?: () => void;
  fallback?: string;
  backLabel?: string;
  variant?: HeaderVariant;
  /**
   * The default depends on `variant`, so `variant` must stand before it in the parameter list.
   */
  background?: string;
  /** The least width of the side slots. */
  slotWidth?: number;
  /**
   * Applied to the box round the leading piece and the title, so both move or fade together. It
   * comes last there and overrides the layout styles.
   */
  titleStyle?: ComponentProps<typeof Animated.View>['style'];
  /**
   * Called again on later layout events, not just once.
   */
  onTitleLayout?: (layout: TitleLayout) => void;
  /** The title takes the whole space between the slots. */
  fillTitle?: boolean;
  /**
   * When false, this header leaves the system bar's style alone.
   */
  statusBar?: boolean;
  /**
   * Comes after the top padding and the background on the outer view, so it can replace either.
   */
  style?: StyleProp<ViewStyle>;
};

/** The head of a full-page screen. */
export function AppHeader({
  title,
  leading,
  leadingGap = HEADER_LEADING_GAP,
  actions = [],
  showBack = true,
  onBack,
  fallback,
  backLabel,
  variant = 'light',
  background = variant === 'dark' ? colors.text : colors.bg,
  slotWidth = 0,
  titleStyle,
  onTitleLayout,
  fillTitle = false,
  statusBar = true,
  style,
}: AppHeaderProps) {
  const { top } = useSafeAreaInsets();
  const measure = useTitleLayout(top, onTitleLayout);
  // Used for plain text; a title or leading piece given as an element brings its own colour.
  const ink = variant === 'dark' ? colors.onInk : colors.text;
  // Both slots are as wide as the fuller one, so that the title stands in the middle of the screen.
  const slot = Math.max(headerSlotWidth(showBack ? 1 : 0), headerSlotWidth(actions.length), slotWidth);
  // Serves two boxes whose parents run in different directions. In the region, a column, it
  // stretches the unit's width and grows its height; in the unit, a row, it grows the title's
  // width and stretches its height.
  const fill: ViewStyle | null = fillTitle ? { alignSelf: 'stretch', flexGrow: 1 } : null;

  return (
    <TightText>
      <View style={[{ paddingTop: top, backgroundColor: background }, style]}>
        {statusBar && <HeaderStatusBar variant={variant} />}
        <View
          style={{
            height: HEADER_ROW,
            flexDirection: 'row',
            alignItems: 'center',
            paddingHorizontal: HEADER_EDGE,
          }}
        >
          <View style={{ width: slot, flexDirection: 'row', alignItems: 'center' }}>
            {showBack && (
              <BackButton onPress={onBack} fallback={fallback} label={backLabel} variant={variant} />
            )}
          </View>

          <View
            onLayout={measure.region}
            style={[
              {
                flex: 1,
                minWidth: 0,
                marginHorizontal: space[2],
                alignItems: 'center',
                justifyContent: 'center',
              },
              fillTitle && { alignSelf: 'stretch' },
            ]}
          >
            <Animated.View
              onLayout={measure.unit}
              style={[
                { flexDirection: 'row', alignItems: 'center', minWidth: 0, maxWidth: '100%' },
                fill,
                titleStyle,
              ]}
            >
              {hasContent(leading) && (
                <View onLayout={measure.leading} style={{ marginRight: leadingGap }}>
                  {isText(leading) ? (
                    <Text variant="title3" color={ink}>
                      {leading}
                    </Text>
                  ) : (
                    leading
                  )}
                </View>
              )}
              {hasContent(title) && (
                <View
                  onLayout={measure.title}
                  style={[{ flexShrink: 1, minWidth: 0 }, fill, fillTitle && { justifyContent: 'center' }]}
                >
                  {isText(title) ? (
                    <Text variant="title3" color={ink} numberOfLines={1} accessibilityRole="header">
                      {title}
                    </Text>
                  ) : (
                    title
                  )}
                </View>
              )}
            </Animated.View>
          </View>

          <View
            style={{
              width: slot,
              flexDirection: 'row',
              alignItems: 'center',
              justifyContent: 'flex-end',
              gap: HEADER_SLOT_GAP,
            }}
          >
            {variant === 'light' && <HeaderEnd />}
            {actions.map((action) => (
              <HeaderIconButton key={action.label} {...action} variant={variant} />
            ))}
          </View>
        </View>
      </View>
    </TightText>
  );
}

/** Keeps the system bar readable above the header, also while a sheet lies before it. */
function HeaderStatusBar({ variant }: { variant: HeaderVariant }) {
  // The bar's style names the colour of its text, so a dark header needs 'light'.
  return useContext(InSightContext) ? <StatusBar style={variant === 'dark' ? 'light' : 'dark'} /> : null;
}

/**
 * They nest: the unit lies in the region, and the leading piece and the title lie in the unit.
 */
type Piece = 'region' | 'unit' | 'leading' | 'title';

/** Layout handlers for the four pieces, each measured from its parent, that add up to one report. */
function useTitleLayout(top: number, report: AppHeaderProps['onTitleLayout']) {
  // A ref, because the boxes arrive one event at a time and storing them must not cause a render.
  const boxes = useRef<Partial<Record<Piece, LayoutRectangle>>>({});
  const store = useCallback(
    (piece: Piece) => (event: LayoutChangeEvent) => {
      boxes.current[piece] = event.nativeEvent.layout;
      const { region, unit, leading, title } = boxes.current;
      // Layout events come singly, so nothing is reported until the three required boxes are
      // known. The leading piece is optional and isn't waited for.
      if (!report || !region || !unit || !title) return;
      // Adds up the parents' offsets. With `top` 40, a region at (64, 0), a unit at (82, 16) and a
      // title at (0, 0), the title is reported at (146, 56). `top` has to be added because the
      // region is measured from the row, which begins below that padding.
      const left = region.x + unit.x;
      const above = top + region.y + unit.y;
      const placed = (box: LayoutRectangle) => ({ ...box, x: left + box.x, y: above + box.y });
      report({
        leading: leading && placed(leading),
        title: placed(title),
        region: { ...region, y: top + region.y },
      });
    },
    [top, report],
  );
  return { region: store('region'), unit: store('unit'), leading: store('leading'), title: store('title') };
}

/**
 * React Native needs text inside a Text element, so strings and numbers are wrapped and other
 * nodes are drawn as given.
 */
function isText(node: ReactNode): node is string | number {
  return typeof node === 'string' || typeof node === 'number';
}
