import { type DimensionValue, type StyleProp, View, type ViewStyle } from 'react-native';
import { type } from '../base/tokens';
import { Skeleton } from '../states/skeleton';
import { captionWidth, figureWidth, lineWidth, SKELETON_TONES } from './looks';

type SkeletonTextLineProps = {
  /** The text style whose place it holds. */
  step: keyof typeof type;
  width: DimensionValue;
  tone?: number;
  /** A colour in place of the grey. */
  ink?: string;
  style?: StyleProp<ViewStyle>;
};

/** A line of text to come: as high as one, with a pill as high as its letters. */
export function SkeletonTextLine({
  step,
  width,
  tone = SKELETON_TONES.caption,
  ink,
  style,
}: SkeletonTextLineProps) {
  return (
    <View style={[{ height: type[step].lineHeight, justifyContent: 'center' }, style]}>
      <Skeleton width={width} height={letterHeight(step)} tone={tone} ink={ink} />
    </View>
  );
}

export const letterHeight = (step: keyof typeof type) => Math.round(type[step].fontSize * 0.62);

/** The amount at the end of a row. */
export function FigureBar({ i, step = 'bodyStrong' }: { i: number; step?: keyof typeof type }) {
  return <SkeletonTextLine step={step} width={figureWidth(i)} tone={SKELETON_TONES.figure} />;
}

/** A title over a caption, in the free width of a row. */
export function TwoLines({ i, gap = 0 }: { i: number; gap?: number }) {
  return (
    <View style={{ flex: 1, minWidth: 0, gap }}>
      <SkeletonTextLine step="title3" width={lineWidth(i)} tone={SKELETON_TONES.title} />
      <SkeletonTextLine step="caption" width={captionWidth(i)} />
    </View>
  );
}
