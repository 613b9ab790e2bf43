/*
 * Shows a member's photo as a button that changes it, with a second button to remove it while
 * there is one. Both actions go through `run`, which lets one at a time proceed, shows the result
 * at once and then waits for the parent's refresh. Failures are shown as a problem with a retry of
 * the same step.
 */
import { useState } from 'react';
import { ActivityIndicator, View } from 'react-native';
import { changeMemberPhoto, memberPhotoErrorMessage, removeMemberPhoto } from '@/core/photos/seat-photos';
import { showProblem } from '@/shell/alerts';
import { Avatar, avatarSize, Button, colors, iconSize, radius, space } from '@/ui';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';
import { EditIcon } from '@/ui/people';

type SeatPhotoProps = {
  groupId: string;
  userId: string;
  name: string;
  imageUrl: string | null;
  /** Waited for after each change. */
  onChanged: () => Promise<unknown>;
};

/**
 * Width and height of the round badge on the photo's corner, which holds a spinner, a pencil or a
 * plus.
 */
const BADGE = 28;

/** The photo that a group gives to somebody who has none of their own there. */
export function SeatPhoto({ groupId, userId, name, imageUrl, onChanged }: SeatPhotoProps) {
  /** What this control has set itself, which is newer than what it was given. */
  const [own, setOwn] = useState<{ url: string | null } | null>(null);
  const [busy, setBusy] = useState(false);
  // The wrapper object keeps two cases apart: `own` is null while nothing was changed here, and `{
  // url: null }` after a removal. So a removed photo disappears even while `imageUrl` still holds
  // the old address.
  const shown = own ? own.url : imageUrl;

  /** A step answers the new photo, or undefined when nothing changes. */
  async function run(title: string, step: () => Promise<string | null | undefined>): Promise<void> {
    // Steps don't queue: a second press during a running step is dropped.
    if (busy) return;
    setBusy(true);
    try {
      const url = await step();
      // Null counts as a result here, since it means that the photo is gone. Only undefined skips
      // the update and the refresh.
      if (url !== undefined) {
        // Set before the refresh, so the new photo shows while the parent is still loading.
        setOwn({ url });
        await onChanged();
      }
    } catch (error) {
      const plain = memberPhotoErrorMessage(error);
      showProblem({ title, plain, error, ghost: 'person', retry: () => run(title, step) });
    }
    // Reached after a failure too, because the catch doesn't throw again; otherwise both buttons
    // would stay disabled.
    setBusy(false);
  }

  // A null answer becomes undefined, because `run` would take null for a removal and blank the
  // photo.
  const change = () =>
    run('Couldn’t change the photo', async () => (await changeMemberPhoto(groupId, userId)) ?? undefined);
  const remove = () =>
    run('Couldn’t remove the photo', async () => {
      await removeMemberPhoto(groupId, userId);
      return null;
    });

  return (
    <View style={{ alignItems: 'center', marginBottom: space[4], gap: space[2] }}>
      <Press
        label={shown ? `Change ${name}’s photo` : `Add a photo of ${name}`}
        disabled={busy}
        busy={busy}
        onPress={() => void change()}
        pressedStyle={{ opacity: 0.6, transform: [{ scale: 0.97 }] }}
      >
        <View style={{ borderRadius: radius.full, borderWidth: 1, borderColor: colors.border, padding: 3 }}>
          <Avatar name={name} imageUrl={shown} size={avatarSize.lg} placeholder busy={busy} />
        </View>
        <View
          style={{
            position: 'absolute',
            right: -4,
            bottom: -4,
            width: BADGE,
            height: BADGE,
            borderRadius: radius.full,
            borderWidth: 1,
            borderColor: colors.border,
            backgroundColor: shown || busy ? colors.card : colors.accent,
            alignItems: 'center',
            justifyContent: 'center',
          }}
        >
          {busy ? (
            <ActivityIndicator size="small" color={colors.textMuted} />
          ) : shown ? (
            <EditIcon size={iconSize.sm} color={colors.text} />
          ) : (
            <Icon name="add" size={iconSize.sm} color={colors.onAccent} />
          )}
        </View>
      </Press>
      {shown && (
        <Button title="Remove photo" variant="ghost" small disabled={busy} onPress={() => void remove()} />
      )}
    </View>
  );
}
