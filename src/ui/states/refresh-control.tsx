import { RefreshControl, type RefreshControlProps } from 'react-native';
import { colors } from '../base/tokens';

export type { RefreshControlProps };

/** Pulling a page down loads it anew. For the `refreshControl` of a scrolling page. */
export function AppRefreshControl(props: RefreshControlProps) {
  return (
    <RefreshControl
      colors={[colors.accent]}
      tintColor={colors.textMuted}
      progressBackgroundColor={colors.card}
      {...props}
    />
  );
}

/** The same without a spinner, for pages that show a `HouseRefreshIndicator` of their own. */
export function HouseRefreshControl(props: RefreshControlProps) {
  return (
    <RefreshControl
      colors={['transparent']}
      tintColor="transparent"
      progressBackgroundColor="transparent"
      // Android's wheel throws a shadow all the same: it turns above the page.
      progressViewOffset={-200}
      {...props}
    />
  );
}
