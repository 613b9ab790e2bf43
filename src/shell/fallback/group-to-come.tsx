import { useLocalSearchParams } from 'expo-router';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import type { LoadedGroup } from '@/core/groups/use-group';
import { useSession } from '@/core/session/session-provider';
import { colors, OfflineNotice, PAGE_PAD, SheetTop, space } from '@/ui';
import { AppHeader } from '@/ui/headers/app-header';
import { SkeletonCard } from '@/ui/skeletons';
import { goBackOr } from '../navigation/leave';
import { NoHouseState } from './house-page';
import { NotFoundState } from './not-found';

type GroupToComeProps = Pick<LoadedGroup, 'phase' | 'error' | 'refresh'> & {
  title?: string;
  /** The screen is a sheet. */
  sheet?: boolean;
  /** What shows while the group loads. */
  children?: ReactNode;
};

/** A screen about a house or trip, before that has been loaded, when it can't be, and when it is gone. */
export function GroupToCome({ phase, error, refresh, title, sheet = false, children }: GroupToComeProps) {
  const { house } = useSession();
  const { group, id } = useLocalSearchParams();
  /** The screen is about the user's own house, and there is none. */
  const needsHouse = !house && !group && !id;
  return (
    <View style={{ flex: 1, backgroundColor: colors.bg }}>
      {sheet ? (
        <SheetTop title={title ?? ' '} onClose={() => goBackOr('/')} />
      ) : (
        <AppHeader title={title} fallback="/" />
      )}
      <View style={{ gap: space[4], padding: PAGE_PAD }}>
        {phase === 'notFound' ? (
          needsHouse ? (
            <NoHouseState />
          ) : (
            <NotFoundState />
          )
        ) : (
          <>
            {phase === 'offline' && <OfflineNotice error={error} onRetry={refresh} />}
            {children ?? <SkeletonCard lines={5} />}
          </>
        )}
      </View>
    </View>
  );
}
