/*
 * Draws the checklist tab of a trip: progress on top, then a card of items with a row for adding,
 * then a fold of done ones. The state and the writes come from useChecklist; the tab itself only
 * remembers whether the fold is open. Items that couldn't be added get a row with retry and
 * delete, while the others get a ChecklistRow. The callbacks and lookups given to ChecklistRow are
 * kept stable where they are made here, so its memo can work.
 */
import { router } from 'expo-router';
import { useCallback, useMemo, useState } from 'react';
import { View } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { peopleOf } from '@/core/groups/people';
import type { GroupMemberRecord } from '@/core/records';
import { Card, Chip, colors, EmptyState, OfflineNotice, Row, space, Text } from '@/ui';
import { FadeIn } from '@/ui/base/fade-in';
import { SkeletonChecklist } from '@/ui/skeletons';
import { ProgressBar } from '@/ui/states/progress-bar';
import {
  AddRow,
  DoneFold,
  listCard,
  MovingRows,
  NotAddedRow,
  tellNotAdded,
  useAddRowInView,
} from '../tick-list';
import { ChecklistRow } from './checklist-row';
import { CHECKLIST_SUGGESTIONS, type ChecklistItemRecord, progressLabel, TITLE_MAX } from './checklist-rules';
import { useChecklist } from './use-checklist';

type ChecklistTabProps = {
  /** The trip. */
  groupId: string;
  me: string;
  members: readonly GroupMemberRecord[];
  /** Hears where the add row ends and where the keyboard begins, and scrolls the page. */
  onKeepInView: (bottom: number, keyboardTop: number) => void;
};

/** What the trip has to pack, for anybody on it to add to and tick off. */
export function ChecklistTab({ groupId, me, members, onKeepInView }: ChecklistTabProps) {
  const list = useChecklist(groupId, me);
  const { boxRef, keepInView } = useAddRowInView(onKeepInView);
  const [foldOpen, setFoldOpen] = useState(false);
  // Spread into every row as its name and member lookups. Building it on each render would hand
  // the rows new props and draw them all again.
  const people = useMemo(() => peopleOf(members), [members]);
  // The parameter names group and item are the ones ChecklistItemSheet reads, so they have to
  // change together.
  const open = useCallback(
    (item: ChecklistItemRecord) =>
      router.push({ pathname: '/checklist-item', params: { group: groupId, item: item.id } }),
    [groupId],
  );

  // An item not yet saved shows as busy and ignores presses. In the card, last stays false because
  // the add row follows; in the fold, this function is handed to MovingRows directly, so its
  // second argument decides.
  const row = (item: ChecklistItemRecord, last = false) =>
    list.hasFailed(item) ? (
      <NotAddedRow
        name={item.title}
        onRetry={() => list.addAgain(item)}
        onDelete={() => list.giveUp(item)}
        last={last}
      />
    ) : (
      <ChecklistRow
        item={item}
        me={me}
        {...people}
        thumbUrl={list.thumbOf(item)}
        busy={!list.isSaved(item)}
        onToggle={list.toggle}
        onOpen={list.isSaved(item) ? open : ignore}
        onDelete={list.remove}
        last={last}
      />
    );

  // An error stands above the list and doesn't replace it. The empty state needs a total of zero
  // that is also known, so a list whose contents are unknown isn't called empty.
  return (
    <GestureHandlerRootView style={{ flex: 0 }}>
      {list.error && (
        <OfflineNotice error={list.error} onRetry={list.reload} style={{ marginBottom: space[4] }} />
      )}
      {list.total > 0 && <Progress done={list.done} total={list.total} />}
      {list.loading ? (
        <View style={listCard}>
          <SkeletonChecklist count={3} caption />
        </View>
      ) : (
        <>
          <View style={listCard}>
            <MovingRows items={list.card}>{(item) => row(item)}</MovingRows>
            <AddRow
              boxRef={boxRef}
              onAdd={(text) => {
                // The item is added first, then the page is scrolled without waiting for the save.
                // The promise goes back to AddRow, which can so learn how the save ended.
                const added = list.add(text);
                keepInView();
                return added;
              }}
              placeholder="Add to the list"
              accessibilityLabel="Add to the checklist"
              maxLength={TITLE_MAX}
            />
          </View>
          {list.total === 0 && !list.unknown && <Nothing onAdd={list.add} />}
          {list.card.length === 0 && list.fold.length > 0 && (
            <FadeIn>
              <Text
                variant="caption"
                color={colors.textMuted}
                style={{ marginTop: space[4], textAlign: 'center' }}
              >
                Everything’s ticked off.
              </Text>
            </FadeIn>
          )}
          {list.fold.length > 0 && (
            <DoneFold count={list.fold.length} open={foldOpen} onToggle={() => setFoldOpen(!foldOpen)}>
              <MovingRows items={list.fold}>{row}</MovingRows>
            </DoneFold>
          )}
        </>
      )}
    </GestureHandlerRootView>
  );
}

/** A line that is still on its way has no page yet. */
const ignore = () => {};

/**
 * Shown only when total is above zero, so the division below has a divisor. With 3 of 4 done the
 * label is "3 of 4 packed" and the bar stands at 0.75; at 4 of 4 the label turns to "All done 🎉"
 * and the card is tinted. The inner view is a single accessible element, so a screen reader hears
 * one progress bar and not its parts.
 */
function Progress({ done, total }: { done: number; total: number }) {
  const all = done === total;
  const label = progressLabel(done, total);
  return (
    <Card
      pad="compact"
      style={[
        { flexDirection: 'row', alignItems: 'center', gap: space[3] },
        all && { backgroundColor: colors.tripWash, borderColor: colors.tripAccent },
      ]}
    >
      <View
        accessible
        role="progressbar"
        aria-label={label}
        aria-valuemin={0}
        aria-valuemax={total}
        aria-valuenow={done}
        style={{ flex: 1, flexDirection: 'row', alignItems: 'center', gap: space[3] }}
      >
        <Text variant="bodyStrong" color={all ? colors.tripDeep : colors.text}>
          {label}
        </Text>
        <View style={{ flex: 1 }}>
          <ProgressBar
            progress={done / total}
            height={4}
            color={colors.tripAccent}
            track={all ? colors.card : colors.tripWash}
          />
        </View>
      </View>
    </Card>
  );
}

/**
 * A suggestion is added at once, through the same list.add as typed text. No AddRow waits for this
 * promise, so a failure has to be caught here and told by tellNotAdded.
 */
function Nothing({ onAdd }: { onAdd: (title: string) => Promise<void> }) {
  return (
    <>
      <EmptyState
        ghost="checklist"
        badge="0"
        title="Nothing to pack yet"
        hint="Add what the trip needs. Anyone on it can tick things off."
      />
      <Row style={{ flexWrap: 'wrap', justifyContent: 'center', gap: space[2] }}>
        {CHECKLIST_SUGGESTIONS.map((title) => (
          <Chip key={title} label={title} icon="add" onPress={() => void onAdd(title).catch(tellNotAdded)} />
        ))}
      </Row>
    </>
  );
}
