/*
 * A full page around the shared inbox parts, with a back button and, while something is unread,
 * "Mark all read" in the header. `useInbox` supplies the list and its actions; the page adds the
 * scrolling, pull to refresh and the space at the bottom for the safe area.
 */
import { ScrollView, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { goBackOr } from '@/shell/navigation/leave';
import { colors, space } from '@/ui';
import { AppHeader } from '@/ui/headers/app-header';
import { AppRefreshControl } from '@/ui/states';
import { InboxChips, InboxRows, InboxTop } from './inbox-parts';
import { useInbox } from './use-inbox';

/** The same list as a page of its own, for notifications that lead nowhere else. */
export function Inbox() {
  // Called once and passed to all the parts: a call in each would give them separate filters and
  // read marks.
  const model = useInbox();
  const safe = useSafeAreaInsets();
  // The sticky index counts the scroll view's children: the top is 0 and the chips are 1. Without
  // chips it must be left out, or the rows would move up to 1 and stick instead.
  return (
    <View style={{ flex: 1, backgroundColor: colors.bg }}>
      <AppHeader
        title="Inbox"
        backLabel="Back"
        onBack={() => goBackOr('/')}
        actions={
          model.fresh.length > 0
            ? [
                {
                  icon: 'checkmark-done',
                  label: 'Mark all read',
                  onPress: () => void model.clearAll(),
                  disabled: model.clearing,
                },
              ]
            : []
        }
      />
      <ScrollView
        showsVerticalScrollIndicator={false}
        stickyHeaderIndices={model.showChips ? [1] : undefined}
        contentContainerStyle={{ paddingBottom: safe.bottom + space[6] }}
        refreshControl={
          <AppRefreshControl refreshing={model.refreshing} onRefresh={() => void model.pullToRefresh()} />
        }
      >
        <InboxTop model={model} />
        {model.showChips ? <InboxChips model={model} /> : null}
        <InboxRows model={model} />
      </ScrollView>
    </View>
  );
}
