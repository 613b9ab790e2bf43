/*
 * Works out which photo to show and runs the two actions on it. Both go through run, which clears
 * the old problem, does the step, and then either refreshes and shows a toast or sets a problem
 * with a retry. The user's own photo comes first, then the first one found among their seats.
 */
import { useFocusData } from '@/core/data/use-focus-data';
import { changeAvatar, removeAvatar } from '@/core/photos/avatar';
import { fetchOwnSeatPhotos, removeMemberPhoto } from '@/core/photos/seat-photos';
import { type BannerProblem, bannerProblem } from '@/core/problems';
import type { ProfileRecord } from '@/core/records';
import { useSession } from '@/core/session/session-provider';
import { useConfirm } from '@/shell/confirm';
import { useOneAtATime } from '@/ui/base/use-one-at-a-time';
import { showToast } from '@/ui/toasts';

/** Choosing and removing the user's photo, one step at a time. */
export function useProfilePhoto(profile: ProfileRecord, setProblem: (problem: BannerProblem | null) => void) {
  const { refreshHouse } = useSession();
  const confirm = useConfirm();
  const { busy, oneAtATime } = useOneAtATime();
  const { id, name, username, avatar_url } = profile;
  const { data: seats, refresh } = useFocusData(() => fetchOwnSeatPhotos(id), [id], { beside: true });
  /** What others see: without a photo of one's own, that which a group has given. */
  const shown = avatar_url || (seats?.find(({ url }) => url)?.url ?? null);

  /** The step answers what to tell once it is done, or null when nothing has changed. */
  const run = (step: () => Promise<string | null>, failure: string): Promise<void> =>
    oneAtATime(async () => {
      setProblem(null);
      try {
        const done = await step();
        if (done) {
          await refreshHouse();
          showToast(done);
        }
      } catch (error) {
        // The retry repeats the step itself. The question in remove is asked outside of run, so it
        // is not asked a second time.
        setProblem(bannerProblem(error, failure, () => void run(step, failure)));
      }
    });

  return {
    busy,
    shown,
    // When changeAvatar answers with nothing, there is neither a refresh nor a toast.
    change: () =>
      run(async () => ((await changeAvatar(id)) ? 'Photo updated' : null), 'Couldn’t update your photo.'),
    remove: async () => {
      const person = { id, name: name || 'Hovi', imageUrl: shown };
      const caption = username ? `@${username}` : undefined;
      if (
        !(await confirm('avatar.remove', { card: { kind: 'line', title: name || 'You', caption, person } }))
      )
        return;
      await run(async () => {
        // Both kinds of photo have to go: with just the user's own removed, one given by a group
        // would appear in its place.
        if (avatar_url) await removeAvatar(id);
        for (const { groupId } of seats ?? []) await removeMemberPhoto(groupId, id);
        await refresh();
        return 'Photo removed';
      }, 'Couldn’t remove your photo.');
    },
  };
}
