import { allRows } from '@/core/backend/all-rows';
import { ask } from '@/core/backend/ask';
import { callFunction } from '@/core/backend/call-function';
import { supabase } from '@/core/backend/client';
import { narrowRow, narrowRows } from '@/core/backend/rows';
import { twice } from '@/core/backend/twice';
import { errorWords, worded } from '@/core/error-words';
import { fireAndForget } from '@/core/fire-and-forget';
import { base64Bytes, base64ToArrayBuffer } from '@/core/photos/base64';
import { discardPhotos } from '@/core/photos/discard-photos';
import { AN_HOUR, createSignedAddresses } from '@/core/photos/signed-addresses';
import { storePhoto } from '@/core/photos/store-photo';
import { WordedError } from '@/core/problems';
import { settings } from '@/core/settings';
import { appVersion, platformName } from '@/platform/device';
import { encodeJpeg, pickImage } from '@/platform/images';
import { randomUuid } from '@/platform/random';
import type { ChatKind, SupportMessageRecord, SupportThreadRecord } from './chat-words';

export type SupportThreadSummary = SupportThreadRecord & {
  /** Its newest message; null also for a quiet thread behind much busier ones. */
  last: SupportMessageRecord | null;
};

/** Attached to a message that is being written, and stored already. */
export type ChatPhoto = {
  /** Where the phone has it. */
  uri: string;
  /** Where the backend has it. */
  path: string;
};

const THREAD_COLUMNS = 'id, kind, created_at, last_message_at, last_team_at, seen_at';
const MESSAGE_COLUMNS = 'id, thread_id, author, body, attachment_paths, created_at';
const NEWEST_MESSAGES = 500;
const PHOTO_MAX_BYTES = 5_242_880;
const BUCKET = 'feedback';

const threads = () => supabase.from('support_threads');
const messages = () => supabase.from('support_messages');
const addresses = createSignedAddresses(BUCKET, AN_HOUR);

/** The user's conversations, the newest activity first. */
export async function fetchThreads(limit = 50): Promise<SupportThreadSummary[]> {
  const { data } = await threads()
    .select(THREAD_COLUMNS)
    .order('last_message_at', { ascending: false })
    .limit(limit)
    .throwOnError();
  const rows = narrowRows<SupportThreadRecord>(data);
  if (!rows.length) return [];
  const { data: newest } = await messages()
    .select(MESSAGE_COLUMNS)
    .in(
      'thread_id',
      rows.map(({ id }) => id),
    )
    .order('created_at', { ascending: false })
    .limit(NEWEST_MESSAGES)
    .throwOnError();
  const last = new Map<string, SupportMessageRecord>();
  for (const message of newest) {
    if (!last.has(message.thread_id)) last.set(message.thread_id, message);
  }
  return rows.map((thread) => ({ ...thread, last: last.get(thread.id) ?? null }));
}

/** One conversation with its messages, the oldest first; null when it is gone or somebody else's. */
export async function fetchThread(
  threadId: string,
): Promise<{ thread: SupportThreadRecord; messages: SupportMessageRecord[] } | null> {
  const [{ data }, written] = await Promise.all([
    threads().select(THREAD_COLUMNS).eq('id', threadId).maybeSingle().throwOnError(),
    allRows<SupportMessageRecord>((from, to) =>
      messages()
        .select(MESSAGE_COLUMNS)
        .eq('thread_id', threadId)
        .order('created_at')
        .order('id')
        .range(from, to)
        .throwOnError(),
    ),
  ]);
  const thread = narrowRow<SupportThreadRecord>(data);
  return thread && { thread, messages: written };
}

/** The conversation in which a message stands; null when it was never stored. */
export async function threadOfMessage(messageId: string): Promise<string | null> {
  const { data } = await messages().select('thread_id').eq('id', messageId).maybeSingle().throwOnError();
  return data?.thread_id ?? null;
}

/** Stores a message; without a thread it begins one. */
export async function sendChatMessage(message: {
  messageId: string;
  threadId: string | null;
  kind: ChatKind;
  body: string;
  /** Their paths. */
  photos: string[];
}): Promise<{ threadId: string; messageId: string }> {
  const sent = {
    p_message_id: message.messageId,
    p_thread: message.threadId,
    p_kind: message.kind,
    p_body: message.body,
    p_attachments: message.photos,
    p_app_version: appVersion,
    p_platform: platformName,
  };
  const send = () => ask('send_support_message', sent);
  const [stored] = await worded(twice(send), sendErrorMessage);
  // The message is stored: this only tells the team of it.
  fireAndForget(
    () => callFunction('support-send', { message_id: stored.message_id }),
    () => {},
  );
  return { threadId: stored.thread_id, messageId: stored.message_id };
}

const sendErrorMessage = errorWords(
  { WR001: `That’s a lot of messages today. Try again tomorrow, or email ${settings.supportEmail}.` },
  'Couldn’t send that. Check your connection and try again.',
);

export const markThreadSeen = (threadId: string): Promise<void> =>
  ask('mark_support_thread_seen', { p_thread: threadId });

/** Lets the user choose a photo and stores it at once, so that sending has nothing to wait for. */
export async function pickChatPhoto(userId: string): Promise<ChatPhoto | null> {
  const picked = await pickImage();
  if (!picked) return null;
  // Whatever format the library holds, the team gets one that every browser shows.
  const content = await encodeJpeg(picked.uri, { quality: 0.6 }).catch(() => null);
  if (!content) throw new WordedError(NOT_ATTACHED);
  if (base64Bytes(content) > PHOTO_MAX_BYTES) {
    throw new WordedError('That image is over 5 MB. Try a screenshot rather than a photo of the screen.');
  }
  const path = `${userId}/${randomUuid()}.jpg`;
  await storePhoto(BUCKET, path, base64ToArrayBuffer(content)).catch((error) => {
    throw new WordedError(NOT_ATTACHED, error);
  });
  return { uri: picked.uri, path };
}

export const NOT_ATTACHED = 'Couldn’t attach that. Try again in a moment.';

export const discardChatPhoto = (path: string) => discardPhotos(BUCKET, [path]);

/** Addresses by path; those that can't be had are missing. */
export const chatPhotoUrls = (paths: string[]): Promise<ReadonlyMap<string, string>> =>
  addresses.sign(paths).catch(() => new Map());
