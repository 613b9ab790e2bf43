import type { RefreshControlProps } from 'react-native';
import { AppRefreshControl } from '@/ui/interaction/status';

/** What lets the log be pulled. */
export const pullToRefresh = (props: RefreshControlProps) => <AppRefreshControl {...props} />;
