/*
 * Shows one checklist item as a sheet, with its tick, editable title and note, who added and
 * ticked it, and its photos. The route's ids are checked first; then a single load brings the item
 * and its photos together. Ticks, text edits and photo changes are written by separate handlers,
 * but they share one follow-up that has the data loaded again. A tap on the tick shows before the
 * stored record catches up, because the pending tick is laid over the loaded item on each render.
 * Text edits go through useTypedOver, which is given the stored value and a function that saves.
 */
import { useLocalSearchParams } from 'expo-router';
import { type ReactNode, useState } from 'react';
import { TextInput, View } from 'react-native';
import { recordId } from '@/core/backend/record-id';
import { dataChanged } from '@/core/data/data-changed';
import { useFocusData } from '@/core/data/use-focus-data';
import { memberOf } from '@/core/groups/find-member';
import { memberPhoto } from '@/core/groups/member-faces';
import { isPlaceholder } from '@/core/groups/members';
import { useGroup } from '@/core/groups/use-group';
import { failureWords, isRefusal } from '@/core/problems';
import type { GroupMemberRecord } from '@/core/records';
import { useSession } from '@/core/session/session-provider';
import { alertWhenLabel } from '@/money/when-label';
import { NotFoundSheet } from '@/shell/fallback/not-found';
import { goBackOr, useInFront } from '@/shell/navigation/leave';
import {
  Avatar,
  avatarSize,
  Card,
  colors,
  EmptyState,
  MAX_FONT_SCALE,
  OfflineNotice,
  PAGE_PAD,
  PhotoLightbox,
  Row,
  SheetScroll,
  SheetTop,
  space,
  Text,
  type,
} from '@/ui';
import { scaledText } from '@/ui/base/scaled-text';
import { SkeletonText } from '@/ui/skeletons';
import { showToast } from '@/ui/toasts';
import { ChecklistTick, notTicked, TICK_SIZE, tellFailure, useTicks } from '../tick-list';
import {
  fetchChecklistItem,
  fetchChecklistPhotos,
  setChecklistDone,
  updateChecklistItem,
} from './checklist-data';
import { type ChecklistItemRecord, isDone, NOTE_MAX, TITLE_MAX, withTick } from './checklist-rules';
import { ItemPhotos } from './item-photos';
import { usePhotoLinks } from './use-photo-links';
import { useTypedOver } from './use-typed-over';

/** One line of a trip's list: its words, its note, who did what with it, and photos. */
export function ChecklistItemSheet() {
  const params = useLocalSearchParams();
  const groupId = recordId(params.group);
  const itemId = recordId(params.item);
  // ItemPage mounts only with two valid ids, so its hooks and fetches can take them as plain
  // strings. The check can't move into ItemPage above its hooks, since an early return there would
  // change which hooks run.
  if (!groupId || !itemId) return <NotFoundSheet title="Checklist" />;
  return <ItemPage groupId={groupId} itemId={itemId} />;
}

function ItemPage({ groupId, itemId }: { groupId: string; itemId: string }) {
  // Null without a session. Nobody is then called "You", a pending tick isn't laid over the item,
  // and ItemPhotos neither adds nor removes.
  const me = useSession().session?.user.id ?? null;
  const { members } = useGroup(groupId);
  const inFront = useInFront();
  // If either fetch fails, both do, so data holds the item and its photos from the same load or
  // isn't there at all.
  const { data, error, refresh, renewed } = useFocusData(async () => {
    const [item, photos] = await Promise.all([fetchChecklistItem(itemId), fetchChecklistPhotos(itemId)]);
    return { item, photos };
  }, [itemId]);
  const photos = data?.photos ?? [];
  // A row's photo_path can be null. Mapping it to an empty array makes flatMap drop it, so links
  // are asked for real paths only.
  const links = usePhotoLinks(
    photos.flatMap(({ photo_path }) => photo_path ?? []),
    data,
  );
  /** After a write, which may end when the list has the floor again. */
  const show = async () => (inFront() ? renewed() : dataChanged());
  // The address of the photo shown full screen; null keeps the lightbox unmounted.
  const [opened, setOpened] = useState<string | null>(null);
  const { overlay, tick } = useTicks(setChecklistDone, show);
  const ticked = overlay.get(itemId);
  // Undefined while loading. With a pending tick, the item is shown as it will be: stored open and
  // ticked to true, it gets done_by set to me and done_at set to now, so the page says "Ticked by
  // You" at once. If the stored state already agrees, withTick returns the item untouched and the
  // stored time stays.
  const item = data?.item && (ticked === undefined || !me ? data.item : withTick(data.item, ticked, me));

  async function toggle(): Promise<void> {
    if (!item) return;
    // Taken from the item as shown, pending tick included, so a second tap turns the first one
    // round even when the stored record still has the old state.
    const done = !isDone(item);
    await tick(itemId, done).catch((error) => showToast(failureWords(error, notTicked(done))));
  }

  // Looks a user id up among the trip's members. An id that isn't found, or a member with an empty
  // short_name, becomes "Someone"; member may be undefined, and Doing copes with that.
  const person = (userId: string) => {
    const member = memberOf(members, userId);
    return { member, name: userId === me ? 'You' : member?.short_name || 'Someone' };
  };

  return (
    <View style={{ flex: 1, backgroundColor: colors.bg }}>
      <SheetTop title="Checklist" onClose={() => goBackOr(`/trip/${groupId}?tab=checklist`)} />
      <SheetScroll contentContainerStyle={{ paddingHorizontal: PAGE_PAD, paddingBottom: space[8] }}>
        {!data && error && (
          <OfflineNotice error={error} onRetry={refresh} style={{ marginBottom: space[4] }} />
        )}
        {!data && <SkeletonText />}
        {data && !item && <EmptyState ghost="page" badge="?" title="This item has been deleted" />}
        {item && (
          <>
            <ItemCard key={item.id} item={item} onToggle={() => void toggle()} onSaved={show} />
            <Doing {...person(item.added_by)} verb="Added by" at={item.created_at} />
            {item.done_at ? (
              <Doing {...person(item.done_by ?? item.added_by)} verb="Ticked by" at={item.done_at} />
            ) : (
              <DoingRow face={<View style={emptyFace} />}>
                <Text color={colors.textMuted}>Not ticked yet</Text>
              </DoingRow>
            )}
            <ItemPhotos
              itemId={itemId}
              groupId={groupId}
              members={members}
              viewerId={me}
              photos={photos}
              photoUrls={links}
              onChanged={show}
              onOpenPhoto={setOpened}
            />
          </>
        )}
      </SheetScroll>
      {opened && <PhotoLightbox visible uri={opened} onClose={() => setOpened(null)} />}
    </View>
  );
}

type ItemCardProps = { item: ChecklistItemRecord; onToggle: () => void; onSaved: () => Promise<void> };

/**
 * The tick belongs to the parent, as the overlay lives there; the card itself saves only the title
 * and the note. Both fields go through save, one field per call.
 */
function ItemCard({ item, onToggle, onSaved }: ItemCardProps) {
  // Answers true once the write and the onSaved after it have gone through, and turns a failure
  // into false instead of throwing.
  async function save(change: { title: string } | { note: string }): Promise<boolean> {
    try {
      await updateChecklistItem(item.id, change);
      await onSaved();
      return true;
    } catch (error) {
      const sentence = 'title' in change ? 'Couldn’t rename that.' : 'Couldn’t save the note.';
      // The retry closes over this same change, so it sends the text that failed and not whatever
      // the field holds by then.
      tellFailure(error, sentence, () => save(change));
      // Somebody else has deleted it.
      if (isRefusal(error)) void onSaved();
      return false;
    }
  }
  // An empty title is not written, so an item can't lose its words this way. The result of save is
  // dropped here, unlike for the note.
  const title = useTypedOver(item.title, async (text) => {
    if (text) await save({ title: text });
    // Whatever became of it, the stored title shows.
    return true;
  });
  // A missing note is edited as an empty string, and clearing the note does save one. The answer
  // from save is passed on, so useTypedOver learns when the text wasn't stored.
  const note = useTypedOver(item.note ?? '', (text) => save({ note: text }));
  const done = isDone(item);

  return (
    <Card pad="compact" style={done && { backgroundColor: colors.tripWash, borderColor: colors.tripAccent }}>
      <Row style={{ alignItems: 'flex-start', gap: space[3] }}>
        <ChecklistTick
          done={done}
          onToggle={onToggle}
          label={done ? `Mark ${item.title} not done` : `Mark ${item.title} done`}
        />
        <TextInput
          aria-label="Item"
          {...title}
          maxLength={TITLE_MAX}
          multiline
          blurOnSubmit
          // Unless somebody listens, browsers begin a new line instead.
          onSubmitEditing={() => {}}
          returnKeyType="done"
          maxFontSizeMultiplier={MAX_FONT_SCALE}
          style={[
            scaledText(type.title2, MAX_FONT_SCALE),
            field,
            { flex: 1, minWidth: 0, color: colors.text, textDecorationLine: done ? 'line-through' : 'none' },
          ]}
        />
      </Row>
      <TextInput
        aria-label="Note"
        placeholder="Add a note"
        placeholderTextColor={colors.textFaint}
        {...note}
        maxLength={NOTE_MAX}
        multiline
        maxFontSizeMultiplier={MAX_FONT_SCALE}
        style={[
          scaledText(type.body, MAX_FONT_SCALE),
          field,
          { marginTop: space[2], marginLeft: TICK_SIZE + space[3], color: colors.textMuted },
        ]}
      />
    </Card>
  );
}

/**
 * Shared by both inputs. Without padding, the note's left margin of TICK_SIZE plus the row's gap
 * lines it up with the title above. The const assertion keeps 'top' a literal, which the style
 * type asks for.
 */
const field = { padding: 0, textAlignVertical: 'top' } as const;

type DoingProps = { member: GroupMemberRecord | undefined; name: string; verb: string; at: string };

/**
 * The avatar is given the full name where there is one, because name may be "You" or "Someone",
 * which suit the sentence but not a face.
 */
const Doing = ({ member, name, verb, at }: DoingProps) => (
  <DoingRow
    face={
      <Avatar
        size="sm"
        id={member?.user_id}
        name={member?.full_name || name}
        imageUrl={memberPhoto(member)}
        placeholder={isPlaceholder(member?.profile)}
      />
    }
  >
    <Text>{`${verb} ${name}`}</Text>
    <Text variant="caption" color={colors.textFaint}>
      {alertWhenLabel(at)}
    </Text>
  </DoingRow>
);

/**
 * Also carries the "Not ticked yet" line, so that line and the "Ticked by" one replacing it share
 * the same layout.
 */
const DoingRow = ({ face, children }: { face: ReactNode; children: ReactNode }) => (
  <Row style={{ gap: space[3], paddingVertical: space[2] }}>
    {face}
    <View style={{ flex: 1 }}>{children}</View>
  </Row>
);

/**
 * Takes the place of a face while nobody has ticked the item. It is as wide as a small avatar, and
 * half that width as the radius makes it a circle.
 */
const emptyFace = {
  width: avatarSize.sm,
  height: avatarSize.sm,
  borderRadius: avatarSize.sm / 2,
  borderWidth: 1.5,
  borderColor: colors.borderStrong,
};
