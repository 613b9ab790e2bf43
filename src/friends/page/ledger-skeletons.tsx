import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { SPLIT_BILLS_LAUNCHED } from '@/core/flags/launch';
import { colors, Row, radius, space, type } from '@/ui';
import { alpha } from '@/ui/base/palette';
import { Skeleton, SkeletonCircle, SkeletonTextLine } from '@/ui/skeletons';
import type { Side } from './chat-lines';
import { BUBBLE_MOST, BUBBLE_WIDTH } from './ledger-bubble';
import {
  HERO_BALANCE_GAP,
  HERO_FACE,
  HERO_NAME_GAP,
  heroStyle,
  LedgerBottom,
  LINE_GAP,
  LOG_PAD,
  ledgerBarStyle,
  ledgerGround,
} from './ledger-frame';

const PALE = alpha(colors.onInk, 0.16);

export const LedgerBalanceSkeleton = () => (
  <View style={{ alignItems: 'center' }}>
    <SkeletonTextLine step="title2" width={72} ink={PALE} />
    <SkeletonTextLine step="caption" width={56} ink={PALE} />
  </View>
);

const PADDING = 2 * space[3];
const SPLIT = { width: BUBBLE_WIDTH, height: type.bodyStrong.lineHeight + type.title3.lineHeight + PADDING };
const MONEY = { width: 208, height: type.title3.lineHeight + type.caption.lineHeight + PADDING };

/** Lines to come, the newest at the bottom. */
export const LedgerLogSkeleton = () => (
  <View style={[{ flex: 1, justifyContent: 'flex-end', overflow: 'hidden' }, LOG_PAD]}>
    <Stamp />
    <Bubble side="mine" size={SPLIT} />
    <Stamp />
    <Bubble side="mine" size={MONEY} />
    <Stamp />
    <Bubble side="theirs" size={SPLIT} />
    <Bubble side="theirs" size={SPLIT} next />
    <Bubble side="theirs" size={MONEY} next />
  </View>
);

const Stamp = () => (
  <View style={{ alignItems: 'center', paddingVertical: space[3] }}>
    <SkeletonTextLine step="caption" width={88} />
  </View>
);

const Bubble = ({ side, size, next = false }: { side: Side; size: typeof SPLIT; next?: boolean }) => (
  <Skeleton
    {...size}
    radius={radius.md}
    style={{
      maxWidth: BUBBLE_MOST,
      alignSelf: side === 'mine' ? 'flex-end' : 'flex-start',
      marginTop: next ? LINE_GAP : 0,
    }}
  />
);

const LedgerHeroSkeleton = () => (
  <View style={[heroStyle(), { backgroundColor: ledgerGround() }]}>
    <SkeletonCircle size={HERO_FACE} ink={PALE} />
    <SkeletonTextLine
      step="title1"
      width={144}
      ink={PALE}
      style={{ marginTop: HERO_NAME_GAP, marginBottom: HERO_BALANCE_GAP }}
    />
    <LedgerBalanceSkeleton />
  </View>
);

/** A whole page to come, below its header. */
export function LedgerChatSkeleton() {
  const { bottom } = useSafeAreaInsets();
  return (
    <View style={{ flex: 1 }}>
      <LedgerHeroSkeleton />
      <LedgerBottom rounded>
        <LedgerLogSkeleton />
      </LedgerBottom>
      <Row style={[ledgerBarStyle(bottom), { gap: space[3] }]}>
        {['Split', 'IOU', 'Settle up'].slice(SPLIT_BILLS_LAUNCHED ? 0 : 1).map((name) => (
          <View key={name} style={{ flex: 1 }}>
            <Skeleton width="100%" height={44} ink={PALE} />
          </View>
        ))}
      </Row>
    </View>
  );
}
