import type { RefreshControlProps } from 'react-native';
import { AppRefreshControl } from '@/ui/states';

/** Whether the log can be pulled; where not, the page's menu loads it anew. */
export const CAN_PULL: boolean = true;

/** What lets the log be pulled. */
export const pullToRefresh = (props: RefreshControlProps) => <AppRefreshControl {...props} />;
