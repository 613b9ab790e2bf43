import type { ReactNode } from 'react';
import { View } from 'react-native';
import { alpha } from '../base/palette';
import { type HeroBlock, TAB_HERO } from '../headers/hero-block';
import { Skeleton, SkeletonLine } from '../states/skeleton';

type SkeletonHeroBlockProps = {
  block?: HeroBlock;
  /** The colour of the content that will stand here, for a coloured band. */
  onColor?: string;
};

/** Stands where a hero of that block will, as high as it. */
export function SkeletonHeroBlock({ block = TAB_HERO, onColor }: SkeletonHeroBlockProps) {
  const ink = onColor && alpha(onColor, 0.16);
  const figure = Math.round(block.figureHeight * 0.6);
  return (
    <View style={{ height: block.height, alignItems: 'center' }}>
      <Slot height={block.labelHeight}>
        <SkeletonLine width={72} height={Math.round(block.labelHeight / 2)} ink={ink} />
      </Slot>
      <View style={{ height: block.labelGap }} />
      <Slot height={block.figureHeight}>
        <Skeleton width={148} height={figure} radius={Math.round(figure * 0.375)} tone={0.115} ink={ink} />
      </Slot>
    </View>
  );
}

function Slot({ height, children }: { height: number; children: ReactNode }) {
  return <View style={{ height, justifyContent: 'center' }}>{children}</View>;
}
