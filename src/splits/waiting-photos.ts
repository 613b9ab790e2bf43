import { useEffect } from 'react';
import { isNetworkError } from '@/core/problems';
import { useSession } from '@/core/session/session-provider';
import { keepFile, readKeptFile, removeKeptFile } from '@/platform/kept-files';
import { knownToTabs, stepsInTabs } from '@/platform/other-tabs';
import { plainStore, recall, remember } from '@/platform/plain-store';
import { splitPhotoFailed } from './saved-split';
import { attachSplitPhoto, fetchSplit, type SplitPhoto } from './split-data';

const PREFIX = 'hovi:split-photo:v1:';
/** Nothing tells of a network that is good again. */
const NEXT_TRY_MS = 20_000;

type Waiting = Omit<SplitPhoto, 'base64'> & { uri: string };

/**
 * Keeps a photo with a split. On its way it lies on the phone, so that a reload does not lose it; without an answer it
 * stays there until the app starts again, since a page that closes ends its requests as a lost network does.
 */
export function sendSplitPhoto({ base64, ...photo }: SplitPhoto): Promise<void> {
  const key = PREFIX + photo.splitId;
  return knownToTabs(key, async () => {
    const uri = await keepFile('split-photos', `${photo.splitId}.jpg`, base64).catch(() => null);
    if (uri) await remember(key, JSON.stringify({ ...photo, uri } satisfies Waiting));
    await attachSplitPhoto({ ...photo, base64 }).catch(async (error) => {
      if (!isNetworkError(error)) await forget(key, uri);
      throw error;
    });
    await forget(key, uri);
  });
}

/** For a bill whose photo has been taken off: none is to come after it. */
export async function dropWaitingPhoto(splitId: string): Promise<void> {
  const key = PREFIX + splitId;
  const waiting = await recall(key);
  if (waiting) await forget(key, (JSON.parse(waiting) as Waiting).uri);
}

async function forget(key: string, uri: string | null): Promise<void> {
  await remember(key, null);
  if (uri) await removeKeptFile(uri).catch(() => {});
}

/** Sends the photos of theirs that were on their way when the app ended. Without a network they wait on, and it fails. */
export async function sendWaitingPhotos(userId: string): Promise<void> {
  const keys = (await plainStore.getAllKeys()).filter((key) => key.startsWith(PREFIX));
  const sentByTabs = await stepsInTabs();
  for (const key of keys) {
    const { uri, ...photo }: Waiting = JSON.parse((await recall(key)) ?? '{}');
    if (photo.ownerId !== userId || sentByTabs.includes(key)) continue;
    const stored = await fetchSplit(photo.splitId);
    // Deleted meanwhile, or with another photo by now.
    if (stored?.split.photo_path !== photo.replacing) {
      await forget(key, uri);
      continue;
    }
    try {
      const base64 = await readKeptFile(uri);
      if (base64 === null) throw new Error('The photo is gone from the phone.');
      await sendSplitPhoto({ ...photo, base64 });
    } catch (error) {
      if (isNetworkError(error)) throw error;
      await forget(key, uri);
      splitPhotoFailed(photo.splitId);
    }
  }
}

export function WaitingSplitPhotos(): null {
  const userId = useSession().session?.user.id;
  useEffect(() => {
    if (!userId) return;
    let stopped = false;
    let next: ReturnType<typeof setTimeout> | undefined;
    const send = () =>
      void sendWaitingPhotos(userId).catch((error) => {
        if (!stopped && isNetworkError(error)) next = setTimeout(send, NEXT_TRY_MS);
      });
    send();
    return () => {
      stopped = true;
      clearTimeout(next);
    };
  }, [userId]);
  return null;
}
