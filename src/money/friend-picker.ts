import type { LedgerLine } from './friend-ledger';
import { plural } from './text';

/** The people of the newest lines first, then the others in their given order; `lines` come newest first. */
export function pickerSections(
  friendIds: readonly string[],
  lines: readonly Pick<LedgerLine, 'friendId'>[],
  max = 5,
): { recents: string[]; all: string[] } {
  const known = new Set(friendIds);
  const recents = new Set<string>();
  for (const { friendId } of lines) {
    if (recents.size >= max) break;
    if (known.has(friendId)) recents.add(friendId);
  }
  return { recents: [...recents], all: friendIds.filter((id) => !recents.has(id)) };
}

export function pickerNextLabel(count: number): string {
  return count === 0 ? 'Next' : `Next · ${plural(count, 'person', 'people')}`;
}

/** Earlier descriptions that go on from what is typed, each once whatever its capitals. */
export function descriptionSuggestions(earlier: readonly string[], typed: string, max = 3): string[] {
  const start = typed.trim().toLowerCase();
  if (!start) return [];
  const suggestions = new Map<string, string>();
  for (const description of earlier) {
    if (suggestions.size >= max) break;
    const text = description.trim();
    const key = text.toLowerCase();
    if (key.startsWith(start) && key !== start && !suggestions.has(key)) suggestions.set(key, text);
  }
  return [...suggestions.values()];
}
