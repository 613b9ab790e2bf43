/*
 * Holds one support conversation together with its composer. Polling loads the stored messages, a
 * send shows its message at once and then confirms or drops it, and what is being written is
 * mirrored into a draft. Without an opened id there is nothing to load until the first successful
 * send supplies the thread id. A failed send returns its text, photos and first-try id to both the
 * draft and the state.
 */
import { router } from 'expo-router';
import { useCallback, useRef, useState } from 'react';
import { underKeptId } from '@/core/backend/lost-answers';
import { draftKey } from '@/core/drafts/draft-store';
import { useKeepDraft, useSheetDraft } from '@/core/drafts/use-sheet-draft';
import { useUnread } from '@/core/inbox/unread-count';
import { failureWords } from '@/core/problems';
import { useSession } from '@/core/session/session-provider';
import { useInFront } from '@/shell/navigation/leave';
import { showToast } from '@/ui/toasts';
import {
  type ChatPhoto,
  chatPhotoUrls,
  discardChatPhoto,
  fetchThread,
  markThreadSeen,
  NOT_ATTACHED,
  pickChatPhoto,
  sendChatMessage,
  threadOfMessage,
} from './chat-data';
import { type ChatKind, MAX_PHOTOS, type SupportMessageRecord, threadUnread } from './chat-words';
import { textBack, useOwnMessages } from './use-own-messages';
import { type ChatPhase, failedLoad, usePolling } from './use-polling';

type Draft = {
  body: string;
  photos: ChatPhoto[];
  /** A first message that may be stored although its answer got lost. */
  firstTry: string | null;
};

/** A conversation with the support team and the message being written; a new one is stored with its first message. */
export function useChatThread(openedId: string | null, newKind: ChatKind) {
  const userId = useSession().session?.user.id ?? null;
  const { refresh: countUnread } = useUnread();
  const inFront = useInFront();
  const [threadId, setThreadId] = useState(openedId);
  // Null for an opened conversation until a load tells its kind; a new one has it from the start.
  const [kind, setKind] = useState(openedId ? null : newKind);
  const [phase, setPhase] = useState<ChatPhase>(openedId ? 'loading' : 'loaded');
  const { messages, pending, show, add, confirm, drop } = useOwnMessages<SupportMessageRecord>();
  /** Where photos are shown from, by path: those sent from here need no download. */
  const [sentUris, setSentUris] = useState<ReadonlyMap<string, string>>(new Map());
  // Replaced as a whole by each load, while `sentUris` only grows.
  const [storedUris, setStoredUris] = useState<ReadonlyMap<string, string>>(new Map());

  // The key is built from the `openedId` argument, not from the `threadId` state, so setting that
  // state after a first send doesn't by itself change the key.
  const draft = useSheetDraft<Draft>(
    userId && (openedId ? draftKey('support-chat', openedId) : draftKey('support-chat', 'new', newKind)),
    { ttl: Number.POSITIVE_INFINITY },
  );
  const [body, setBody] = useState(draft.initial?.body ?? '');
  const [photos, setPhotos] = useState(draft.initial?.photos ?? []);
  const [firstTry, setFirstTry] = useState(draft.initial?.firstTry ?? null);
  useKeepDraft(draft, { body, photos, firstTry }, !body.trim() && !photos.length);
  const [addingPhoto, setAddingPhoto] = useState(false);
  const [sending, setSending] = useState(false);
  // Shared with the scroll area: a drag there clears it, a send here sets it again.
  const follow = useRef(true);

  const load = useCallback(async () => {
    if (!threadId) return;
    try {
      const found = await fetchThread(threadId);
      if (!found) return setPhase('notFound');
      setKind(found.thread.kind);
      show(found.messages);
      setPhase('loaded');
      // The `catch` stands before the `then`, so the unread count is refreshed even when marking
      // fails. None of this is awaited, so the photos don't wait for it.
      if (threadUnread(found.thread)) {
        void markThreadSeen(threadId)
          .catch(() => {})
          .then(countUnread);
      }
      // Comes after the messages are shown. If it fails, the phase is already `loaded`, which
      // `failedLoad` leaves alone, so the conversation stays and only the new addresses are
      // lacking.
      setStoredUris(await chatPhotoUrls(found.messages.flatMap((message) => message.attachment_paths)));
    } catch {
      // The next round tries again.
      setPhase(failedLoad);
    }
  }, [threadId, show, countUnread]);
  // `load` changes with `threadId`, and polling starts over with each new `load`. That is how a
  // conversation just stored gets its first load without a call from `send`.
  usePolling(load);

  async function send(): Promise<void> {
    const text = body.trim();
    if (!text || !userId || sending) return;
    const paths = photos.map(({ path }) => path);
    // Must hold the local addresses before the message is added, or its bubble would have no
    // photos to show until a load brings the stored ones.
    setSentUris((known) => new Map([...known, ...photos.map(({ path, uri }) => [path, uri] as const)]));
    setSending(true);
    follow.current = true;
    setBody('');
    setPhotos([]);
    // A conversation that couldn't be loaded keeps the kind that it has.
    const message = { threadId, kind: kind ?? newKind, body: text, photos: paths };
    let tried = firstTry;
    try {
      // The key covers the user and the whole message, so a change to the text, the photos or the
      // thread makes it another key.
      const stored = await underKeptId([userId, message], async (id) => {
        add({
          id,
          thread_id: threadId ?? 'new',
          author: 'user',
          body: text,
          attachment_paths: paths,
          created_at: new Date().toISOString(),
        });
        try {
          // What was changed after a lost answer goes on in the conversation that the first try may have begun.
          const begun = threadId ?? (tried && tried !== id ? await threadOfMessage(tried) : null);
          // Say try A of a new conversation lost its answer and the text was then changed, giving
          // id B. If A turns out to be stored, B goes into its thread and `tried` stays A. If not,
          // B begins the conversation itself and becomes the try to ask about next time.
          if (!begun) tried = id;
          // `threadId` has to follow the spread, since `message` carries the state's value, which
          // is null for a new conversation even when `begun` was found.
          const sent = await sendChatMessage({ messageId: id, ...message, threadId: begun });
          confirm(id);
          return sent;
        } catch (error) {
          // Takes the bubble away before the outer `catch` puts the text back, so the message
          // doesn't stand in both places.
          drop(id);
          throw error;
        }
      });
      if (!threadId) {
        setThreadId(stored.threadId);
        // `setParams` works on the focused route, so it is called only while this screen is in
        // front.
        if (inFront()) router.setParams({ id: stored.threadId, kind: undefined });
      } else if (!kind) void load();
    } catch (error) {
      setFirstTry(tried);
      // The draft gets its own copy besides the state below, built from what the draft holds by
      // now.
      draft.putBack((left) => ({
        body: textBack(text, left?.body ?? ''),
        photos: [...photos, ...(left?.photos ?? [])].slice(0, MAX_PHOTOS),
        firstTry: tried,
      }));
      setBody((typed) => textBack(text, typed));
      setPhotos((attached) => {
        const all = [...photos, ...attached];
        // The failed photos come first, so the surplus is cut from those attached since. With a
        // limit of 3, two failed and two new photos keep both failed ones and the first new one.
        for (const { path } of all.slice(MAX_PHOTOS)) discardChatPhoto(path);
        return all.slice(0, MAX_PHOTOS);
      });
      showToast(failureWords(error, 'Couldn’t send that. Try again.'));
    } finally {
      setSending(false);
    }
  }

  async function addPhoto(): Promise<void> {
    if (!userId || addingPhoto || photos.length >= MAX_PHOTOS) return;
    setAddingPhoto(true);
    try {
      const photo = await pickChatPhoto(userId);
      if (!photo) return;
      setPhotos((attached) => [...attached, photo]);
      // The order of the spread matters: an existing draft overrides the blank text and
      // `firstTry`, while `photos` comes last so that the new one is appended and not overwritten.
      draft.putBack((left) => ({ body: '', firstTry, ...left, photos: [...(left?.photos ?? []), photo] }));
    } catch (error) {
      showToast(failureWords(error, NOT_ATTACHED));
    } finally {
      setAddingPhoto(false);
    }
  }

  function removePhoto({ path }: ChatPhoto): void {
    setPhotos((attached) => attached.filter((photo) => photo.path !== path));
    discardChatPhoto(path);
  }

  // An address from this device wins over a stored one. A path with neither gives an empty array,
  // which `flatMap` leaves out, so the result can be shorter than the list of paths.
  const photosOf = ({ attachment_paths }: SupportMessageRecord) =>
    attachment_paths.flatMap((path) => sentUris.get(path) ?? storedUris.get(path) ?? []);

  return {
    kind,
    phase,
    load,
    messages,
    pending,
    photosOf,
    follow,
    composer: {
      value: body,
      onChangeText: setBody,
      photos,
      maxPhotos: MAX_PHOTOS,
      addingPhoto,
      sending,
      onSend: () => void send(),
      onAddPhoto: () => void addPhoto(),
      onRemovePhoto: removePhoto,
    },
  };
}
