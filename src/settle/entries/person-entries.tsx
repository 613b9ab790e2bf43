/*
 * Shows the expenses of the shared request as a sheet with a title, a total and a list.
 * `PersonEntries` guards the way in: without a request of the signed-in user it draws nothing and
 * closes. `Entries` filters the expenses, then takes the rows, the count and the total from that
 * one result, so that they agree.
 */
import { router } from 'expo-router';
import { memo, useEffect } from 'react';
import { FlatList, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { ExpenseRecord } from '@/core/records';
import { useSession } from '@/core/session/session-provider';
import { CategoryCircle } from '@/expenses';
import { type ExpenseItemContext, expenseItem } from '@/money/activity-item';
import { categoryInfo } from '@/money/categories';
import { DEFAULT_SORT, feedRows } from '@/money/expense-sort';
import { plural } from '@/money/text';
import { afterClosing, goBackOr } from '@/shell/navigation/leave';
import {
  Avatar,
  avatarSize,
  colors,
  EmptyState,
  Money,
  PAGE_PAD,
  Row,
  SheetScroll,
  SheetTop,
  space,
  Text,
} from '@/ui';
import { ActivityItemCell } from '@/ui/lists/feed';
import { avatarOf } from '../people';
import { type EntriesRequest, entriesCents, entriesIn, useEntries } from './entries-store';

const close = () => goBackOr('/');

/** The expenses of a settle period: one person's, one category's, or all. */
export function PersonEntries() {
  const { session } = useSession();
  const asked = useEntries(session?.user.id);
  // The effect hangs on this boolean and not on the request itself, so that one request replacing
  // another does not run it again.
  const isAsked = asked !== null;
  useEffect(() => {
    // Opened by a link or a reload, there is nothing to show.
    if (!isAsked) close();
  }, [isAsked]);
  return asked && <Entries {...asked} />;
}

function Entries({ filter, expenses, who, groupType }: EntriesRequest) {
  const { bottom } = useSafeAreaInsets();
  // These are the expenses that the request carried when the sheet was opened; nothing here loads
  // them anew.
  const entries = entriesIn(expenses, filter, groupType);
  const { title, picture } = headOf({ filter, who, groupType });
  // Goes to each row as a prop, which `memo` compares by identity: while `Entries` itself is not
  // rendered again, the rows get the same object and are skipped.
  const context = {
    currency: who.currency,
    me: who.me,
    nameOf: who.name,
    photoOf: who.photo,
    fullNameOf: who.fullName,
    placeholderOf: who.placeholder,
    groupType,
  };

  return (
    <View style={{ flex: 1, backgroundColor: colors.bg }}>
      <SheetTop title={title} onClose={close} />
      <FlatList
        data={feedRows(entries, DEFAULT_SORT)}
        keyExtractor={({ expense }) => expense.id}
        renderItem={({ item: { expense } }) => <Entry expense={expense} context={context} />}
        ListHeaderComponent={
          <Row style={{ gap: space[3], marginBottom: space[4] }}>
            {picture}
            <Row style={{ flex: 1, flexWrap: 'wrap', columnGap: space[1] }}>
              <Money cents={entriesCents(entries)} currency={who.currency} />
              <Text variant="caption" color={colors.textMuted}>
                · {plural(entries.length, 'expense')}
              </Text>
            </Row>
          </Row>
        }
        ListEmptyComponent={
          <EmptyState
            ghost="rows"
            badge="0"
            title={filter.kind === 'payer' ? 'Nothing paid this period' : 'Nothing in this period'}
          />
        }
        renderScrollComponent={(scroll) => <SheetScroll {...(scroll as object)} />}
        windowSize={7}
        showsVerticalScrollIndicator={false}
        contentContainerStyle={{ paddingHorizontal: PAGE_PAD, paddingBottom: Math.max(bottom, space[7]) }}
      />
    </View>
  );
}

type EntryProps = { expense: ExpenseRecord; context: ExpenseItemContext };

/** Scrolling draws the list anew, but not the rows that it has. */
const Entry = memo(function Entry({ expense, context }: EntryProps) {
  // The navigation is handed over as a callback and not run here, so that `afterClosing` settles
  // when it happens.
  const open = () => afterClosing(() => router.push(`/expense-view/${expense.id}`));
  return <ActivityItemCell item={expenseItem(expense, context)} onPress={open} />;
});

function headOf({ filter, who, groupType }: Pick<EntriesRequest, 'filter' | 'who' | 'groupType'>) {
  if (filter.kind === 'payer') {
    return {
      title: `Paid by ${who.label(filter.userId)}`,
      picture: <Avatar {...avatarOf(who, filter.userId)} size="md" />,
    };
  }
  // `all` is no category and so brings its own label and icon. A category key is looked up with
  // the group type, just as `entriesIn` matches the expenses, so the head and the rows mean the
  // same category.
  const { label, icon } =
    filter.kind === 'all'
      ? ({ label: 'All expenses', icon: 'receipt-outline' } as const)
      : categoryInfo(filter.key, groupType);
  return { title: label, picture: <CategoryCircle icon={icon} label={label} size={avatarSize.md} /> };
}
