/** Offered in this order, which also decides between equals. */
export const REACTIONS = ['👍', '❤️', '😂', '🎉', '😮', '😢', '🙏', '🔥'];

/** One emoji's tally; `mine` when the viewer gave it. */
export type ReactionCount = { emoji: string; n: number; mine: boolean };

const rank = (emoji: string) => {
  const place = REACTIONS.indexOf(emoji);
  return place < 0 ? REACTIONS.length : place;
};

/** The three most frequent, and how many there are in all. */
export function reactionSummary(counts: readonly ReactionCount[]): { top: string[]; total: number } {
  const given = counts.filter(({ n }) => n > 0);
  return {
    total: given.reduce((sum, { n }) => sum + n, 0),
    top: [...given]
      .sort((a, b) => b.n - a.n || rank(a.emoji) - rank(b.emoji))
      .slice(0, 3)
      .map(({ emoji }) => emoji),
  };
}

/** The tallies as they will be once the viewer's tap is stored. */
export function toggleReaction(counts: readonly ReactionCount[], emoji: string): ReactionCount[] {
  if (!counts.some((count) => count.emoji === emoji)) return [...counts, { emoji, n: 1, mine: true }];
  return counts
    .map((count) =>
      count.emoji === emoji ? { emoji, n: count.n + (count.mine ? -1 : 1), mine: !count.mine } : count,
    )
    .filter(({ n }) => n > 0);
}

/** A link that leads to a screen of the app, and nowhere else. */
export const isInAppPath = (value: unknown): value is string =>
  typeof value === 'string' && /^\/[\w\-/[\]?=&.]*$/.test(value) && !value.includes('//');
