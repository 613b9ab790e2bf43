import type { RefreshControlProps } from 'react-native';
import type { HeaderAction } from '@/ui/app-header';
import { AppRefreshControl } from '@/ui/interaction/status';

/** What lets the log be pulled. */
export const pullToRefresh = (props: RefreshControlProps) => <AppRefreshControl {...props} />;

/** What loads the page anew where it can't be pulled. */
export const refreshActions = (
  _: Pick<RefreshControlProps, 'refreshing' | 'onRefresh'>,
): HeaderAction[] => [];
