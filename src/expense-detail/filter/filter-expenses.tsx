/*
 * Draws the sheet that sorts and filters the expense feed. Filter and sort are read through hooks
 * and written straight back with the setters of the expense view, so no draft is kept here and the
 * bottom button only closes the sheet. A press builds a whole new filter from the one last
 * rendered and saves it. The choices on offer come from the expense pool, the group's members and
 * the current filter together, so that what is already chosen can still be unpicked.
 */
import { useMemo, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useSession } from '@/core/session/session-provider';
import { CategoryChip } from '@/expenses';
import { categoryInfo } from '@/money/categories';
import {
  type ExpenseFilter,
  filterOptions,
  peopleOptions,
  showLabel,
  splitPeopleOptions,
  toggleIn,
  toggleSplit,
  withSelected,
} from '@/money/expense-filter';
import { isDefaultView, resetFilterAndSort, setExpenseFilter } from '@/money/expense-view';
import { splitLabel } from '@/money/split-modes';
import { hapticSelect } from '@/platform/haptics';
import { usePageSize } from '@/platform/page-size';
import { goBackOr } from '@/shell/navigation/leave';
import { Button, Chip, colors, control, PAGE_PAD, Screen, SheetHeader, SheetScroll, space, Text } from '@/ui';
import { Press } from '@/ui/controls/press';
import { useExpenseFilter, useExpenseSort, useFilterPool } from '@/ui/lists/feed';
import { useReveal } from '@/ui/sheets/use-reveal';
import { PeopleChips } from './people-chips';
import { Chips, Section } from './section';
import { SortTiles } from './sort-tiles';

/** What surrounds the choices: the sheet's margins, its grabber, its header and its button. */
const FRAME_HEIGHT = 232;

/** Narrows and orders the expense feed behind it, with every press at once. */
export function FilterExpenses() {
  const filter = useExpenseFilter();
  const sort = useExpenseSort();
  // Only the button's label counts on `searched`; the choices in Filters are built from `all` of
  // the same hook.
  const { searched } = useFilterPool();
  // Page height and insets cap the scrolling part, so the button below stays on screen. A page 800
  // high with insets of 47 and 34 leaves 800 − 47 − 34 − 232 = 487 for the choices.
  const page = usePageSize();
  const safe = useSafeAreaInsets();
  const { body, scroll, reveal } = useReveal();
  // Shared by the header and the bottom button: each press has been applied by then, so there is
  // nothing to save or discard on either way out.
  const close = () => goBackOr('/');
  return (
    <Screen fit>
      <SheetHeader
        title="Filter & sort"
        onClose={close}
        right={<Reset enabled={!isDefaultView(filter, sort)} />}
      />
      <SheetScroll
        {...scroll}
        bodyRef={body}
        showsVerticalScrollIndicator={false}
        style={{
          maxHeight: page.height - safe.top - safe.bottom - FRAME_HEIGHT,
          marginHorizontal: -PAGE_PAD,
        }}
        contentContainerStyle={{ paddingHorizontal: PAGE_PAD }}
      >
        <Section icon="swap-vertical" title="SORT BY">
          <SortTiles sort={sort} />
        </Section>
        <View
          style={{
            height: StyleSheet.hairlineWidth,
            marginVertical: space[5],
            backgroundColor: colors.borderStrong,
          }}
        />
        <Filters filter={filter} onUnfold={reveal} />
      </SheetScroll>
      <Button title={showLabel(searched, filter)} onPress={close} style={{ marginTop: space[5] }} />
    </Screen>
  );
}

/**
 * Stays in the header when there is nothing to reset, dimmed and disabled, so the title row
 * doesn't shift.
 */
function Reset({ enabled }: { enabled: boolean }) {
  return (
    <Press
      label="Reset filters and sort"
      disabled={!enabled}
      onPress={() => {
        hapticSelect();
        // Clears the filter and the order together and leaves the sheet open.
        resetFilterAndSort();
      }}
      reach={8}
      style={{ minHeight: control.target, justifyContent: 'center', opacity: enabled ? 1 : 0.4 }}
    >
      <Text variant="bodyStrong">Reset</Text>
    </Press>
  );
}

type FiltersProps = { filter: ExpenseFilter; onUnfold: ReturnType<typeof useReveal>['reveal'] };

function Filters({ filter, onUnfold }: FiltersProps) {
  // Points at the whole split section, which is what gets revealed after a press. The section sets
  // collapsable to false so that Android keeps a native view for this ref.
  const splitTypes = useRef<View>(null);
  const { all } = useFilterPool();
  const { members, session } = useSession();
  const me = session?.user.id ?? null;
  // The chosen sharers are joined to the offered ones and the Set drops repeats: options a, b with
  // b, c chosen give a, b, c. Without this, a chosen person who is no longer offered would have no
  // chip to unselect.
  const { payers, categories, splits, people, splitPeople } = useMemo(
    () => ({
      ...withSelected(filterOptions(all, members), filter),
      people: peopleOptions(all, members, filter, me),
      splitPeople: [...new Set([...splitPeopleOptions(all, members), ...filter.splitPeople])],
    }),
    [all, members, filter, me],
  );

  // Replaces only the keys it is given and carries the others over from this render's filter.
  const change = (changed: Partial<ExpenseFilter>) => {
    hapticSelect();
    setExpenseFilter({ ...filter, ...changed });
  };
  // The props that three rows of people have in common; `key` picks the filter list they read and
  // write. `me` isn't among them, as only the PEOPLE row passes it.
  const peopleChips = (key: 'people' | 'payers' | 'splitPeople', ids: string[]) => ({
    ids,
    chosen: filter[key],
    members,
    // An empty list is how the filter says "no one in particular".
    onAnyone: () => change({ [key]: [] }),
    onToggle: (id: string) => change({ [key]: toggleIn(filter[key], id) }),
  });
  // Chosen sharers keep the split section and its inner row drawn even when "selected" is off or
  // fewer than two split types are offered; otherwise the filter would hold a choice nobody could
  // see.
  const sharersChosen = filter.splitPeople.length > 0;

  // One category or one split type is no choice, so its section is left out unless the filter
  // already holds something from it.
  return (
    <View style={{ gap: space[5] }}>
      <Section icon="people-multiple-outline" title="PEOPLE">
        <PeopleChips {...peopleChips('people', people)} me={me} />
      </Section>
      <Section icon="people-outline" title="PAID BY">
        <PeopleChips {...peopleChips('payers', payers)} />
      </Section>
      {(categories.length > 1 || filter.categories.length > 0) && (
        <Section icon="cube-outline" title="CATEGORY">
          <Chips>
            {categories.map((key) => {
              const { label, icon } = categoryInfo(key, 'house');
              return (
                <CategoryChip
                  key={key}
                  label={label}
                  icon={icon}
                  selected={filter.categories.includes(key)}
                  onPress={() => change({ categories: toggleIn(filter.categories, key) })}
                />
              );
            })}
          </Chips>
        </Section>
      )}
      {(splits.length > 1 || filter.splits.length > 0 || sharersChosen) && (
        <Section icon="receipt-outline" title="SPLIT TYPE" ref={splitTypes} collapsable={false}>
          <Chips>
            {splits.map((mode) => (
              <Chip
                key={mode}
                label={splitLabel(mode)}
                selected={filter.splits.includes(mode)}
                onPress={() => {
                  // toggleSplit returns changes to the filter, not just a list of modes, so it is
                  // merged as it comes.
                  change(toggleSplit(filter, mode));
                  // Runs on each press of a split chip, since the press may have unfolded SHARED
                  // WITH at the foot of the section, out of sight.
                  onUnfold(splitTypes);
                }}
              />
            ))}
          </Chips>
          {(filter.splits.includes('selected') || sharersChosen) && (
            <Section title="SHARED WITH" style={{ marginTop: space[4], marginLeft: space[3] }}>
              <PeopleChips {...peopleChips('splitPeople', splitPeople)} />
            </Section>
          )}
        </Section>
      )}
    </View>
  );
}
