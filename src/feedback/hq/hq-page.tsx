import type { ReactNode } from 'react';
import { FlatList, type FlatListProps, View } from 'react-native';
import { useSession } from '@/core/session/session-provider';
import { NotFoundState } from '@/shell/fallback/not-found';
import { goBackOr } from '@/shell/navigation/leave';
import { colors, SheetTop } from '@/ui';
import { HqError } from './hq-service';

/** Whether the user belongs to the maker's staff; null while the session loads. */
export function useIsStaff(): boolean | null {
  const { session, isAppAdmin, loading } = useSession();
  if (session && isAppAdmin) return true;
  return loading ? null : false;
}

/** The backend shows nothing to the caller, whatever the session says. */
export const isRefused = (error: Error | null) => error instanceof HqError && error.notFound;

type HqPageProps = { title: string; notFound: boolean; children: ReactNode };

/** The frame of a list for the staff. Everybody else finds nothing there. */
export function HqPage({ title, notFound, children }: HqPageProps) {
  return (
    <View style={{ flex: 1, backgroundColor: colors.bg }}>
      <SheetTop title={title} onClose={() => goBackOr('/settings')} />
      {notFound ? <NotFoundState /> : children}
    </View>
  );
}

/** The page's list, which can be pulled to refresh: on Android its sheet would otherwise follow every drag down. */
export const HqList = <Item,>(props: FlatListProps<Item>) => (
  <FlatList nestedScrollEnabled={false} {...props} />
);
