import type { GroupMemberRecord } from '@/core/records';

/** An at sign that does not follow a word, and the whole word after it when that has the length of a username. */
const MENTION = /(?<![a-z0-9_])@([a-z0-9_]{3,20})(?![a-z0-9_])/gi;

type Member = Pick<GroupMemberRecord, 'user_id' | 'left_at' | 'profile'>;

/** The handles mentioned in a text, in lower case, each once. */
export const mentionHandles = (text: string): string[] => [
  ...new Set(Array.from(text.matchAll(MENTION), ([, handle]) => handle!.toLowerCase())),
];

/** The members whom a message can mention. */
export const mentionable = <M extends Member>(members: M[]): M[] =>
  members.filter(({ left_at, profile }) => !left_at && profile?.username && profile.is_placeholder !== true);

/** The ids of the members mentioned in a text; handles of nobody are dropped. */
export function resolveMentions(text: string, members: Member[]): string[] {
  const handles = mentionHandles(text);
  if (!handles.length) return [];
  const mentioned = mentionable(members).filter(({ profile }) =>
    handles.includes(profile!.username!.toLowerCase()),
  );
  return [...new Set(mentioned.map(({ user_id }) => user_id))];
}

type TextRun = { text: string; mention: boolean };

/** Cuts a text, for display, into mentions of the known handles and what stands between them. */
export function splitMentions(text: string, knownHandles: ReadonlySet<string>): TextRun[] {
  const runs: TextRun[] = [];
  let cut = 0;
  const plainUntil = (end: number) => {
    if (end > cut) runs.push({ text: text.slice(cut, end), mention: false });
  };
  for (const { 0: mention, 1: handle, index } of text.matchAll(MENTION)) {
    if (!knownHandles.has(handle!.toLowerCase())) continue;
    plainUntil(index);
    runs.push({ text: mention, mention: true });
    cut = index + mention.length;
  }
  plainUntil(text.length);
  return runs;
}
