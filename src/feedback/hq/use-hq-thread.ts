/*
 * Holds one conversation for the staff's screen: it polls the thread, sends replies and marks the
 * thread done. A reply appears at once as an own message and is then either confirmed under the
 * server's id or dropped, with its text put back in the field. Sending and marking both tell the
 * server the newest user message on screen, and the thread that they return replaces the one held.
 */
import { useCallback, useRef, useState } from 'react';
import { failureWords } from '@/core/problems';
import { showToast } from '@/ui/toasts';
import { textBack, useOwnMessages } from '../chat/use-own-messages';
import { type ChatPhase, failedLoad, usePolling } from '../chat/use-polling';
import { fetchHqThread, HqError, markHqDone, newHqRequestId, sendHqReply } from './hq-service';
import type { HqMessage, HqThread } from './hq-words';

/** A user's conversation and the staff's answer to it. */
export function useHqThread(threadId: string) {
  const [thread, setThread] = useState<HqThread | null>(null);
  const [photos, setPhotos] = useState<Record<string, string>>({});
  const [phase, setPhase] = useState<ChatPhase>('loading');
  const { messages, pending, show, add, confirm, drop } = useOwnMessages<HqMessage>();
  const [body, setBody] = useState('');
  const [sending, setSending] = useState(false);
  const [marking, setMarking] = useState(false);
  const follow = useRef(true);
  /** A failed reply may have been stored: only the same text may go out under its id again. */
  const tried = useRef<{ requestId: string; text: string } | null>(null);

  const load = useCallback(async () => {
    try {
      const found = await fetchHqThread(threadId);
      setThread(found.thread);
      // Links merge into the known ones instead of replacing them, so a path that this answer
      // leaves out keeps its link.
      setPhotos((known) => ({ ...known, ...found.photos }));
      show(found.messages);
      setPhase('loaded');
    } catch (error) {
      const gone = error instanceof HqError && error.notFound;
      setPhase(gone ? 'notFound' : failedLoad);
    }
  }, [threadId, show]);
  usePolling(load);
  // The id of the newest message from the user that is loaded here, or undefined when there is
  // none.
  const seen = messages.findLast(({ author }) => author === 'user')?.id;

  async function reply(): Promise<void> {
    const text = body.trim();
    if (!text || sending) return;
    // After a failure, the same trimmed text goes out under its old id, so a reply that did arrive
    // can be recognised as the same. Changed text gets a new id.
    const requestId = tried.current?.text === text ? tried.current.requestId : newHqRequestId();
    tried.current = { requestId, text };
    setSending(true);
    follow.current = true;
    // The field empties before the request, so whatever is typed meanwhile is already the next
    // text. On failure, textBack receives both.
    setBody('');
    add({
      id: requestId,
      thread_id: threadId,
      author: 'team',
      body: text,
      attachment_paths: [],
      app_version: null,
      platform: null,
      created_at: new Date().toISOString(),
    });
    try {
      const answer = await sendHqReply(threadId, text, requestId, seen);
      // Once stored, the id is spent. Without this, sending the same words again on purpose would
      // reuse it.
      tried.current = null;
      setThread(answer.thread);
      confirm(requestId, answer.message_id);
      await load();
    } catch (error) {
      drop(requestId);
      setBody((typed) => textBack(text, typed));
      // A 409 is final for this text, so its id is forgotten and a reload fetches the thread's
      // present state.
      if (error instanceof HqError && error.status === 409) {
        tried.current = null;
        showToast('This person deleted their account.');
        void load();
      } else {
        showToast(failureWords(error, 'Couldn’t send that. Try again.'));
      }
    } finally {
      setSending(false);
    }
  }

  async function markDone(): Promise<void> {
    if (marking) return;
    setMarking(true);
    try {
      const marked = await markHqDone(threadId, seen);
      if (marked) setThread(marked);
      // The thread can come back still waiting; the reload then brings in the message that the
      // toast speaks of.
      if (marked?.waiting) await load();
      showToast(marked?.waiting ? 'There’s a new message, so it still waits.' : 'Marked done');
    } catch (error) {
      showToast(failureWords(error, 'Couldn’t mark that done. Try again.'));
    } finally {
      setMarking(false);
    }
  }

  return {
    thread,
    phase,
    load,
    messages,
    pending,
    photosOf: ({ attachment_paths }: HqMessage) => attachment_paths.flatMap((path) => photos[path] ?? []),
    follow,
    body,
    setBody,
    sending,
    reply,
    marking,
    markDone,
  };
}
