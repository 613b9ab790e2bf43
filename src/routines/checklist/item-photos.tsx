/*
 * Shows an item's photos in a sideways strip and lets people add, open and remove them. Adding
 * runs from the source sheet through permission, picking and encoding to the upload, with a faded
 * placeholder in the strip meanwhile. Removing hides the photo first and leaves the backend delete
 * to a held task that undo can cancel. The stored photos belong to the parent, so after a write
 * this component asks for a reload and doesn't edit the list itself.
 */
import { useState } from 'react';
import { ActivityIndicator, Image, ScrollView, StyleSheet, View } from 'react-native';
import { attachmentPhotoBase64 } from '@/core/photos/encode';
import { failureWords, isRefusal } from '@/core/problems';
import type { GroupMemberRecord } from '@/core/records';
import type { PickedImage } from '@/platform/images';
import { askForCamera, askForPhotos, openPhoto, type PhotoSource } from '@/platform/photo-picker';
import { runUndoable } from '@/shell/confirm';
import {
  Button,
  colors,
  iconSize,
  isAndroid,
  PAGE_PAD,
  radius,
  SectionTitle,
  Sheet,
  SheetAction,
  space,
  Text,
} from '@/ui';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';
import { afterSheets } from '@/ui/sheets/sheet-tracker';
import { showToast } from '@/ui/toasts';
import { cancelHeldDelete, holdDelete, useDeleted } from '../held-deletes';
import { addChecklistPhoto, type ChecklistCommentRecord, deleteChecklistPhoto } from './checklist-data';

const TILE = 88;

type Photo = ChecklistCommentRecord;

type ItemPhotosProps = {
  itemId: string;
  groupId: string;
  members: readonly GroupMemberRecord[];
  viewerId: string | null;
  /** The newest first. */
  photos: readonly Photo[];
  /** Addresses by path. */
  photoUrls: ReadonlyMap<string, string>;
  /** Loads them anew. */
  onChanged: () => Promise<void>;
  onOpenPhoto: (url: string) => void;
};

/**
 * The filter, the held delete and its undo must all use this same key, or a photo would stay
 * visible or its delete couldn't be cancelled.
 */
const photoKey = (id: string) => `photo:${id}`;

/** What was packed, to be seen. */
export function ItemPhotos({
  itemId,
  groupId,
  members,
  viewerId,
  photos,
  photoUrls,
  onChanged,
  onOpenPhoto,
}: ItemPhotosProps) {
  // Uploads under way, the newest first, each with the local address used for its preview.
  const [sending, setSending] = useState<readonly { id: string; uri: string }[]>([]);
  const [adding, setAdding] = useState(false);
  // The photo whose removal sheet is open; null while it is closed.
  const [offered, setOffered] = useState<Photo | null>(null);
  const deleted = useDeleted();
  // Leaves out photos whose delete is held, though the parent still passes them in. The heading's
  // count and the "1 of 3" labels follow this list, not the full one.
  const shown = photos.filter(({ id }) => !deleted.has(photoKey(id)));
  // An admin who has left the trip no longer counts.
  const organises = members.some(
    ({ user_id, role, left_at }) => user_id === viewerId && role === 'admin' && !left_at,
  );
  // Admins may remove any photo, others only their own. The null check comes first because a
  // missing viewer would otherwise match a photo without an author.
  const mayRemove = ({ author_id }: Photo) => viewerId !== null && (organises || author_id === viewerId);

  async function add(source: PhotoSource): Promise<void> {
    if (!viewerId) return;
    // Null covers a refused permission, a cancelled choice and a failure. pickPhoto has already
    // said what there was to say, so nothing is added here.
    const picked = await pickPhoto(source);
    if (!picked) return;
    const tile = { id: `sending-${Date.now()}`, uri: picked.uri };
    // The update works from the current list, since another upload may have started or ended while
    // this one was being picked.
    setSending((others) => [tile, ...others]);
    try {
      await addChecklistPhoto({ itemId, groupId, authorId: viewerId, photoBase64: picked.base64 });
      // Awaited so that the placeholder stays until the reload is over, and the strip has no gap
      // between it and the stored photo.
      await onChanged();
    } catch (error) {
      showToast(failureWords(error, 'Couldn’t add that photo.'));
      // After a refusal the page may be out of date, so it is loaded again; other failures leave
      // it as it is.
      if (isRefusal(error)) void onChanged();
    }
    // Runs after success and failure alike, and compares by identity, so only this upload's own
    // tile goes.
    setSending((others) => others.filter((other) => other !== tile));
  }

  async function remove(photo: Photo): Promise<void> {
    const key = photoKey(photo.id);
    // Not called here but handed to holdDelete. The reload comes after the delete, as an earlier
    // one could still bring the photo back.
    const run = async () => {
      await deleteChecklistPhoto(photo);
      void onChanged();
    };
    await runUndoable('checklist.photoDelete', {
      do: async () =>
        holdDelete(key, run, (error) => showToast(failureWords(error, 'Couldn’t remove that.'))),
      // Cancels by key, so it must get the very key the delete was held under.
      undo: async () => cancelHeldDelete(key),
    });
  }

  /** The phone's own screens can only open once the sheet has gone. */
  const choose = (source: PhotoSource) => () => {
    setAdding(false);
    afterSheets(() => void add(source));
  };

  return (
    <>
      <SectionTitle detail={shown.length ? `${shown.length}` : undefined}>Photos</SectionTitle>
      {shown.length + sending.length > 0 ? (
        <ScrollView
          horizontal
          keyboardShouldPersistTaps="handled"
          showsHorizontalScrollIndicator={false}
          style={{ marginHorizontal: -PAGE_PAD }}
          contentContainerStyle={{ gap: space[2], paddingHorizontal: PAGE_PAD }}
        >
          {sending.map(({ id, uri }) => (
            <View key={id} style={styles.tile}>
              <Image source={{ uri }} alt="" style={[StyleSheet.absoluteFill, { opacity: 0.5 }]} />
              <ActivityIndicator color={colors.textMuted} />
            </View>
          ))}
          {shown.map((photo, index) => (
            <PhotoTile
              key={photo.id}
              place={`${index + 1} of ${shown.length}`}
              url={photoUrls.get(photo.photo_path ?? '')}
              onOpen={onOpenPhoto}
              onRemove={mayRemove(photo) ? () => setOffered(photo) : undefined}
            />
          ))}
        </ScrollView>
      ) : (
        <Text variant="caption" color={colors.textFaint}>
          No photos yet. Add one of what you’ve packed.
        </Text>
      )}
      <Button
        title="Add photo"
        icon="camera-outline"
        variant="secondary"
        onPress={() => setAdding(true)}
        style={{ marginTop: space[4] }}
      />
      <Sheet visible={adding} title="Add a photo" onClose={() => setAdding(false)}>
        <SheetAction icon="camera-outline" title="Take a photo" onPress={choose('camera')} />
        <SheetAction last icon="image-outline" title="Choose from Photos" onPress={choose('library')} />
      </Sheet>
      <Sheet visible={offered !== null} label="Photo" onClose={() => setOffered(null)}>
        <SheetAction
          last
          icon="trash-outline"
          tint={colors.negative}
          title="Remove photo"
          onPress={() => {
            // Kept in a local because the state is cleared to close the sheet, and the removal
            // starts only once the sheet has gone.
            const photo = offered;
            setOffered(null);
            if (photo) afterSheets(() => void remove(photo));
          }}
        />
      </Sheet>
    </>
  );
}

type PhotoTileProps = {
  /** "1 of 3" */
  place: string;
  /** Absent until the backend has given it. */
  url: string | undefined;
  onOpen: (url: string) => void;
  /**
   * Left out when the viewer may not remove the photo; the long press, the accessibility action
   * and the options button then go with it.
   */
  onRemove?: () => void;
};

/**
 * Without an address the tile is a plain square. It still takes presses if the photo can be
 * removed, so a long press works before the image arrives, while a tap does nothing; it is
 * disabled only when neither is possible.
 */
const PhotoTile = ({ place, url, onOpen, onRemove }: PhotoTileProps) => (
  <View>
    <Press
      label={`Photo ${place}. Opens full screen`}
      disabled={!url && !onRemove}
      onPress={() => url && onOpen(url)}
      onLongPress={onRemove}
      delayLongPress={400}
      accessibilityActions={onRemove && [{ name: 'remove', label: 'Remove' }]}
      onAccessibilityAction={onRemove}
      style={styles.tile}
      pressedStyle={{ opacity: 0.8 }}
    >
      {url && <Image source={{ uri: url }} alt="" style={StyleSheet.absoluteFill} />}
    </Press>
    {/* A keyboard can't hold the photo, and browsers know no actions. */}
    {onRemove && !isAndroid && (
      <Press label={`Options for photo ${place}`} reach={space[1]} onPress={onRemove} style={styles.options}>
        <Icon name="ellipsis-horizontal" size={iconSize.sm} color={colors.text} />
      </Press>
    )}
  </View>
);

/**
 * The uri feeds the placeholder's preview, and base64 is what gets uploaded.
 */
type Picked = Pick<PickedImage, 'uri'> & { base64: string };

/** Asks for what the phone wants to be asked, and says what went wrong; null when there is no photo. */
async function pickPhoto(source: PhotoSource): Promise<Picked | null> {
  const camera = source === 'camera';
  try {
    // Permission comes before the picker; a refusal ends with a toast naming what to allow, and
    // null.
    if (!(await (camera ? askForCamera() : askForPhotos()))) {
      showToast(camera ? 'Allow camera access to take a photo.' : 'Allow photo access to add a photo.');
      return null;
    }
    const photo = await openPhoto(source);
    // When openPhoto gives nothing, that passes through without a toast. Encoding is awaited
    // inside the try, so its failure is also caught below and doesn't reach add.
    return photo && { uri: photo.uri, base64: await attachmentPhotoBase64(photo) };
  } catch (error) {
    showToast(
      camera
        ? 'The camera is unavailable. Choose from Photos instead.'
        : failureWords(error, 'Couldn’t open Photos.'),
    );
    return null;
  }
}

/**
 * The tile clips its contents because the images fill it edge to edge and would cover the rounded
 * corners. The options button lies over the tile as a sibling, so it takes its own presses and
 * isn't clipped.
 */
const styles = StyleSheet.create({
  options: {
    position: 'absolute',
    top: space[1],
    right: space[1],
    padding: space[1],
    borderRadius: radius.full,
    backgroundColor: colors.card,
  },
  tile: {
    width: TILE,
    height: TILE,
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
    borderRadius: radius.md,
    backgroundColor: colors.sunk,
  },
});
