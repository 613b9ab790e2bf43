import type { ReactNode } from 'react';
import { ScrollView, View } from 'react-native';
import { PAGE_PAD, space } from '../base/tokens';
import { filledChildren } from './group';

type TileRailProps = {
  children?: ReactNode;
  /** From so many tiles on they scroll sideways. */
  railFrom?: number;
};

/** A few tiles on lines, many in a rail that runs to the page's edges. */
export function TileRail({ children, railFrom = 5 }: TileRailProps) {
  const tiles = filledChildren(children);
  if (tiles.length < railFrom) {
    return <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: space[3] }}>{tiles}</View>;
  }
  return (
    <ScrollView
      horizontal
      showsHorizontalScrollIndicator={false}
      style={{ marginHorizontal: -PAGE_PAD }}
      contentContainerStyle={{ paddingHorizontal: PAGE_PAD, gap: space[3] }}
    >
      {tiles}
    </ScrollView>
  );
}
