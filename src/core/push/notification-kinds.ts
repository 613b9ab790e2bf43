/**
 * Lists the kinds of notification a member can switch off, with the texts that describe them, and
 * decides whether a kind is on. The key ties it together: it is what isKindEnabled looks up in a
 * member's preferences. Missing preferences or a missing key count as on, and nothing but the
 * value false switches a kind off. That check does not consult the list, so a kind that is not
 * launched, or not listed at all, also counts as on.
 */
export type NotificationKind = { key: string; title: string; description: string; launched: boolean };

/** What the members of a house can switch off for themselves. */
export const NOTIFICATION_KINDS: readonly NotificationKind[] = [
  {
    key: 'alerts',
    title: 'House alerts',
    description: 'When someone broadcasts something important to the house.',
    launched: true,
  },
  {
    key: 'meal',
    title: "Tonight's meal",
    description: 'When the cook says what they are making.',
    launched: false,
  },
  {
    key: 'roster',
    title: 'Your turn',
    description: 'A reminder on the days you are on duty.',
    launched: false,
  },
  {
    key: 'expenses',
    title: 'New expenses',
    description: 'When a housemate logs or changes something that affects your balance.',
    launched: true,
  },
  {
    key: 'approvals',
    title: 'Changes to your expenses',
    description:
      'When a housemate asks to change something you logged, and when your own request is answered.',
    launched: true,
  },
  {
    key: 'settlements',
    title: 'Settling up',
    description:
      'When someone marks a payment to you as paid, when someone says your payment hasn’t arrived, and when a period closes or an admin reopens it.',
    launched: true,
  },
  {
    key: 'comments',
    title: 'Comments',
    description: 'When someone comments on an expense you paid for, or mentions you.',
    launched: true,
  },
  {
    key: 'nudges',
    title: 'Reminders',
    description: 'When a housemate nudges you about what you owe.',
    launched: true,
  },
  {
    key: 'reminders',
    title: 'Payment reminders',
    description: 'A weekly reminder while you still owe someone from a settle-up.',
    launched: true,
  },
  { key: 'house', title: "Who's in the house", description: 'When someone joins or leaves.', launched: true },
];

/**
 * Drops the entries whose launched is false, here meal and roster, and keeps the order of the
 * rest. It is worked out once, when the module loads.
 */
export const LAUNCHED_NOTIFICATION_KINDS = NOTIFICATION_KINDS.filter(({ launched }) => launched);

/** A kind is on until the member has switched it off. */
export const isKindEnabled = (prefs: Record<string, unknown> | null | undefined, kind: string) =>
  prefs?.[kind] !== false;
