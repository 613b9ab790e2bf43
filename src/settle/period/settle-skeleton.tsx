import { labelMax, space } from '@/ui';
import { SkeletonCard, SkeletonLine } from '@/ui/skeletons';

/** A period on its way. */
export const SettleSkeleton = () => (
  <>
    <SkeletonLine
      width={labelMax}
      height={space[6]}
      style={{ alignSelf: 'center', marginBottom: space[5] }}
    />
    <SkeletonCard lines={6} />
  </>
);
