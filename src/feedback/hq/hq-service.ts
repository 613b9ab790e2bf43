import { useFocusEffect } from 'expo-router';
import { useCallback, useState } from 'react';
import { supabase } from '@/core/backend/client';
import { functionStatus } from '@/core/problems';
import { randomUuid } from '@/platform/random';
import type { HqMessage, HqThread } from './hq-words';

export type HqFilter = 'all' | 'waiting';

/** An announcement that went out, and how it was received. */
export type HqAnnouncement = {
  id: string;
  kind: string;
  title: string | null;
  body: string;
  created_at: string;
  /** People. */
  reached: number;
  /** How often each emoji was given. */
  reactions: Record<string, number>;
  total: number;
};

/** A call of the staff's service that failed. */
export class HqError extends Error {
  override name = 'HqError';

  constructor(
    message: string,
    /** Of the answer; null when none came. */
    readonly status: number | null,
  ) {
    super(message);
  }

  /** The caller is no staff, or the thread is gone. */
  get notFound(): boolean {
    return this.status === 403 || this.status === 404;
  }
}

async function call<Answer>(action: string, args: Record<string, unknown> = {}): Promise<Answer> {
  const { data, error } = await supabase.functions.invoke('support-admin', { body: { action, ...args } });
  if (error) throw new HqError(error.message, functionStatus(error));
  return data;
}

export const fetchWaitingCount = async (): Promise<number> =>
  Number((await call<{ waiting?: number }>('count')).waiting ?? 0);

export const fetchHqThreads = (filter: HqFilter, offset = 0) =>
  call<{ threads: HqThread[]; more: boolean; waiting: number }>('list', { filter, offset });

export const fetchHqThread = (threadId: string) =>
  call<{ thread: HqThread; messages: HqMessage[]; photos: Record<string, string> }>('thread', {
    thread_id: threadId,
  });

/**
 * A reply keeps its request id through all its tries, so that it is stored once. The thread goes on waiting when the
 * person has written more than `seen`, the last message that the staff had before them.
 */
export const sendHqReply = (threadId: string, body: string, requestId: string, seen?: string) =>
  call<{ thread: HqThread; message_id?: string }>('reply', {
    thread_id: threadId,
    body,
    request_id: requestId,
    seen,
  });

export const newHqRequestId = (): string => randomUuid();

/** Answers a thread that still waits when the person has written more than `seen`. */
export const markHqDone = async (threadId: string, seen?: string): Promise<HqThread | undefined> =>
  (await call<{ thread?: HqThread }>('done', { thread_id: threadId, seen })).thread;

export const fetchHqAnnouncements = async (): Promise<HqAnnouncement[]> =>
  (await call<{ announcements?: HqAnnouncement[] }>('announcements')).announcements ?? [];

/** How many conversations wait for an answer, counted at each look at the screen; 0 until known. */
export function useHqWaitingCount(enabled: boolean): number {
  const [count, setCount] = useState(0);
  useFocusEffect(
    useCallback(() => {
      if (!enabled) return;
      let looking = true;
      fetchWaitingCount()
        .catch(() => 0)
        .then((waiting) => {
          if (looking) setCount(waiting);
        });
      return () => {
        looking = false;
      };
    }, [enabled]),
  );
  return count;
}
