/** What the backend says when it refuses to change a payment of a settle-up, and what the user reads then. */
const REFUSALS: readonly { code: string; message: RegExp; text: string }[] = [
  {
    code: 'WV002',
    message: /only the person who marked it paid/i,
    text: 'Only the person who marked it paid can undo it.',
  },
  {
    code: 'WV003',
    message: /owed the money can say it hasn.t arrived/i,
    text: 'Only the person owed the money can say it hasn’t arrived.',
  },
  {
    code: 'WV005',
    message: /locked-in transfer cannot be rewritten/i,
    text: 'The figures in a settle-up can’t change.',
  },
  {
    code: 'WV001',
    message: /only they can change it|rather than editing who and when|only the person paying it/i,
    text: 'Only the two people in this payment can mark it.',
  },
  {
    code: 'WV006',
    message: /only the person who is owed the money can say it arrived/i,
    text: 'Only the person owed the money can say it arrived.',
  },
  {
    code: 'WV007',
    message: /use pay later, or undo iou/i,
    text: 'That’s an IOU now. Use Undo IOU first.',
  },
  {
    code: 'WV008',
    message: /isn't an iou|only an unpaid transfer|isn't waiting on a payment/i,
    text: 'That payment has moved on. Pull down to see where it is now.',
  },
  {
    code: 'WV009',
    message: /iou isn't possible/i,
    text: 'An IOU isn’t possible here, so this one is to pay now.',
  },
  {
    code: 'WV010',
    message: /more than nothing and less than/i,
    text: 'Pay part now has to be more than $0 and less than the whole amount.',
  },
  {
    code: 'WV011',
    message: /sent a reminder today/i,
    text: 'You’ve sent a reminder today. Try again tomorrow.',
  },
  {
    code: 'WV012',
    message: /payment has been logged between you since this iou/i,
    text: 'A payment’s been logged between you since this IOU, so it stays. Settle the rest in your ledger.',
  },
  {
    code: 'WV013',
    message: /nobody on hovi to remind/i,
    text: 'There’s nobody on Hovi to remind about this one.',
  },
  {
    code: 'WV014',
    message: /in your ledgers now/i,
    text: 'This IOU is in your ledger now, and stays there.',
  },
  {
    code: 'WV015',
    message: /they have left, so this iou stays/i,
    text: 'They’ve left, so this IOU stays in your ledger.',
  },
  {
    code: 'WV016',
    message: /still here to pay it/i,
    text: 'They’re still here, so they can pay it or choose Pay later.',
  },
];

/** The sentence for a refusal; null for any other error. An error without a code is told by its message. */
export function transferRefusal(
  error: { code?: string | null; message?: string | null } | null | undefined,
): string | null {
  // The whole list is searched by code before a message is tested, so code WV011 with the message
  // "only they can change it" gives the reminder text, not that of WV001. A code that isn't in the
  // list still leaves the message to decide. Messages are tried in list order, and the order
  // matters: "Only they can change it: only the person who marked it paid." fits both WV002 and
  // WV001, and WV002 wins because it stands first. Keep the patterns without the g flag, with
  // which test() would carry its position over from one call to the next.
  const refusal =
    REFUSALS.find(({ code }) => code === error?.code) ??
    REFUSALS.find(({ message }) => message.test(error?.message ?? ''));
  // For a null error, no listed code equals undefined and no pattern fits the empty message, so
  // both searches come back undefined and the result is null. The same happens to code WV004 with
  // a message that fits no pattern.
  return refusal?.text ?? null;
}
