/*
 * Shows one house's shopping list as a scrolling page, with the items to get and a field for the
 * next one in a card, and the ticked ones in a fold below. `HousePage` hands over the house and
 * user, `useShoppingList` turns them into rows and their states, and `useShoppingSteps` adds undo
 * and failure messages to the changes. The page also remembers how far it is scrolled, so that it
 * can lift the add row clear of the keyboard after an item is added.
 */
import { type Ref, useMemo, useRef, useState } from 'react';
import { type ScrollViewProps, View } from 'react-native';
import { KeyboardAwareScrollView, type KeyboardAwareScrollViewRef } from 'react-native-keyboard-controller';
import { useActiveMembers } from '@/core/session/session-provider';
import { plural } from '@/money/text';
import { HousePage } from '@/shell/fallback/house-page';
import { BOTTOM_INSET, colors, EmptyState, OfflineNotice, PAGE_PAD, space, Text } from '@/ui';
import { SkeletonChecklist } from '@/ui/skeletons';
import { AppRefreshControl } from '@/ui/states';
import { AddRow, DoneFold, listCard, MovingRows, NotAddedRow, useAddRowInView } from '../tick-list';
import type { ShoppingItemRecord } from './shopping-data';
import { ShoppingRow } from './shopping-row';
import { useShoppingList } from './use-shopping-list';
import { useShoppingSteps } from './use-shopping-steps';

/** What the house needs, for whoever is in the shop to tick off. */
export function Shopping() {
  return (
    <HousePage title="Shopping list">
      {({ id }, userId) => <HouseList houseId={id} userId={userId} />}
    </HousePage>
  );
}

function HouseList({ houseId, userId }: { houseId: string; userId: string }) {
  const list = useShoppingList(houseId, userId);
  const steps = useShoppingSteps(list);
  const [foldOpen, setFoldOpen] = useState(false);
  const { page, boxRef, keepInView } = useGrowingPage();
  const adderOf = useAdders();

  // Used in both places: the card leaves `last` out, as the add row follows its items, while the
  // fold passes `row` itself and so lets `MovingRows` fill it in. An item that isn't saved yet is
  // drawn busy.
  const row = (item: ShoppingItemRecord, last = false) =>
    list.hasFailed(item) ? (
      <NotAddedRow
        name={item.name}
        onRetry={() => list.addAgain(item)}
        onDelete={() => list.giveUp(item)}
        last={last}
      />
    ) : (
      <ShoppingRow
        item={item}
        adder={adderOf.get(item.added_by)}
        busy={!list.isSaved(item)}
        onToggle={steps.toggle}
        onDelete={steps.remove}
        last={last}
      />
    );

  return (
    <KeyboardAwareScrollView
      {...page}
      refreshControl={<AppRefreshControl refreshing={list.refreshing} onRefresh={list.reload} />}
      keyboardShouldPersistTaps="handled"
      contentContainerStyle={{ padding: PAGE_PAD, paddingBottom: BOTTOM_INSET }}
    >
      {list.loading ? (
        <View style={listCard}>
          <SkeletonChecklist count={3} />
        </View>
      ) : (
        <>
          {list.error && (
            <OfflineNotice error={list.error} onRetry={list.reload} style={{ marginBottom: space[4] }} />
          )}
          {!list.unknown && <Summary toGet={list.toGet} isEmpty={list.isEmpty} />}
          <View style={listCard}>
            <MovingRows items={list.card}>{(item) => row(item)}</MovingRows>
            <AddRow
              boxRef={boxRef}
              onAdd={(text) => {
                // Not awaited, so the page follows the new row without waiting for the save. The
                // promise goes back to `AddRow`, which tells of a failure.
                const added = list.add(text);
                keepInView();
                return added;
              }}
              placeholder="Add something the house needs"
              accessibilityLabel="Add to the shopping list"
              maxLength={120}
            />
          </View>
          {list.fold.length > 0 && (
            <DoneFold
              count={list.fold.length}
              open={foldOpen}
              onToggle={() => setFoldOpen(!foldOpen)}
              action={{ label: 'Clear', onPress: () => void steps.clearDone() }}
            >
              <MovingRows items={list.fold}>{row}</MovingRows>
            </DoneFold>
          )}
        </>
      )}
    </KeyboardAwareScrollView>
  );
}

/**
 * Nothing to get has two meanings: with three items, all ticked, `toGet` is 0 but `isEmpty` is
 * false, so the text says all is got. Only a list without items is called empty.
 */
function Summary({ toGet, isEmpty }: { toGet: number; isEmpty: boolean }) {
  if (toGet > 0) {
    return (
      <Text variant="caption" color={colors.textMuted} aria-live="polite" style={{ marginBottom: space[2] }}>
        {plural(toGet, 'thing')} to get
      </Text>
    );
  }
  return (
    <EmptyState
      ghost="checklist"
      badge={isEmpty ? '0' : '✓'}
      title={isEmpty ? 'Nothing on the list' : 'All got. Nice.'}
      hint="Add what the house needs below."
    />
  );
}

/**
 * Whoever is no longer an active member isn't in the map, so rows must cope with an undefined
 * adder.
 */
function useAdders() {
  const members = useActiveMembers();
  return useMemo(() => new Map(members.map((member) => [member.user_id, member])), [members]);
}

/** What lets the page follow its add row, which each new item pushes towards the keyboard. */
function useGrowingPage() {
  const ref = useRef<KeyboardAwareScrollViewRef>(null);
  // A ref and not state, so that scrolling doesn't draw the list again.
  const offset = useRef(0);
  const addRow = useAddRowInView((bottom, keyboardTop) => {
    // `scrollTo` takes an absolute position, hence the remembered offset. If the row with its gap
    // ends at 620 and the keyboard starts at 600, the overlap is 20 and a page scrolled to 150
    // goes to 170. Without an overlap it stays put.
    const overlap = bottom + space[3] - keyboardTop;
    if (overlap > 0) ref.current?.scrollTo({ y: offset.current + overlap, animated: true });
  });
  const page: ScrollViewProps & { ref: Ref<KeyboardAwareScrollViewRef> } = {
    ref,
    scrollEventThrottle: 16,
    onScroll: ({ nativeEvent }) => {
      offset.current = nativeEvent.contentOffset.y;
    },
  };
  return { ...addRow, page };
}
