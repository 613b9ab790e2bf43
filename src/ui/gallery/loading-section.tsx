/*
 * Puts the loading placeholders on one page, each in a setting like that of the content it stands
 * for. There is no data and no timer, so the page stays in its loading state for as long as it is
 * open.
 */
import { View } from 'react-native';
import { Card, colors, PAGE_PAD, Screen } from '@/ui';
import {
  SkeletonCard,
  SkeletonChat,
  SkeletonChecklist,
  SkeletonFeed,
  SkeletonGroup,
  SkeletonHero,
  SkeletonInbox,
  SkeletonRows,
  SkeletonText,
} from '../skeletons';
import { Specimen } from './specimen';

export function LoadingSection() {
  // The feed gets a margin of -PAGE_PAD on both sides to reach past the page's inset. The hero on
  // navy needs a translucent white ink to show up against the dark ground.
  return (
    <Screen topInset>
      <SkeletonHero />
      <View style={{ marginHorizontal: -PAGE_PAD }}>
        <SkeletonFeed />
      </View>
      <Specimen title="Panels">
        <SkeletonGroup amount />
        <SkeletonCard />
      </Specimen>
      <Specimen title="Chat">
        <SkeletonChat count={4} faces />
      </Specimen>
      <Specimen title="Lists">
        <Card>
          <SkeletonChecklist />
          <SkeletonChecklist count={1} caption />
        </Card>
        <SkeletonRows count={2} tile amount />
      </Specimen>
      <Specimen title="Text">
        <SkeletonText title />
      </Specimen>
      <View style={{ marginTop: 24, padding: 24, backgroundColor: colors.navy, borderRadius: 16 }}>
        <SkeletonHero ink="rgba(255, 255, 255, 0.16)" />
      </View>
      <SkeletonInbox heading count={2} />
    </Screen>
  );
}
