import { useEffect, useRef, useState } from 'react';
import { onDataChanged } from '@/core/data/data-changed';
import { type DuplicateMatch, findDuplicateExpenses } from '@/core/expenses/duplicates';
import { sharedLookup } from '@/core/expenses/shared-lookup';
import { purchaseIso } from '@/money/purchase-moment';

/** How long the form must be at rest before it asks. */
const PAUSE_MS = 600;

type DuplicateKey = {
  userId: string;
  houseId: string;
  totalCents: number;
  expenseDate: string;
  paidTime: string | null;
  photoUri: string | null;
  /** Counts what has been saved or deleted since the form opened, since that may be the match. */
  writes: number;
};

type Input = Omit<DuplicateKey, 'houseId' | 'writes'> & {
  /** Null turns the check off. */
  houseId: string | null;
  /** The hash of the photo. */
  photoFingerprint: () => Promise<string | null>;
};

/** Looks whether the new expense has been added already; the first match shows while nothing changes. */
export function useDuplicateCheck({ houseId, photoFingerprint, ...facts }: Input) {
  const { userId, totalCents, expenseDate, paidTime, photoUri } = facts;
  const [duplicate, setDuplicate] = useState<DuplicateMatch | null>(null);
  const [writes, setWrites] = useState(0);
  useEffect(() => onDataChanged(() => setWrites((count) => count + 1)), []);
  // One for the life of the form, so that saving waits for the lookup that typing has begun.
  const fingerprint = useRef(photoFingerprint);
  const [lookupDuplicate] = useState(() =>
    sharedLookup((key: DuplicateKey) => firstMatch(key, fingerprint.current()), isSameKey, null),
  );
  useEffect(() => {
    fingerprint.current = photoFingerprint;
  });

  useEffect(() => {
    setDuplicate(null);
    if (!houseId || totalCents <= 0) return;
    let stale = false;
    const timer = setTimeout(async () => {
      const match = await lookupDuplicate({
        userId,
        houseId,
        totalCents,
        expenseDate,
        paidTime,
        photoUri,
        writes,
      });
      if (!stale) setDuplicate(match);
    }, PAUSE_MS);
    return () => {
      stale = true;
      clearTimeout(timer);
    };
  }, [userId, houseId, totalCents, expenseDate, paidTime, photoUri, writes, lookupDuplicate]);

  return {
    duplicate,
    setDuplicate,
    /** The match for the form as it stands; none without an amount. */
    findDuplicate: (): Promise<DuplicateMatch | null> =>
      houseId && totalCents > 0 ? lookupDuplicate({ ...facts, houseId, writes }) : Promise.resolve(null),
  };
}

async function firstMatch(
  key: DuplicateKey,
  fingerprint: Promise<string | null>,
): Promise<DuplicateMatch | null> {
  const receiptHash = await fingerprint.catch(() => null);
  const matches = await findDuplicateExpenses(key.houseId, {
    userId: key.userId,
    receiptHash,
    purchasedAt: purchaseIso({ date: key.expenseDate, time: key.paidTime }),
    amountCents: key.totalCents,
    expenseDate: key.expenseDate,
  });
  return matches[0] ?? null;
}

const isSameKey = (a: DuplicateKey, b: DuplicateKey): boolean =>
  a.userId === b.userId &&
  a.houseId === b.houseId &&
  a.totalCents === b.totalCents &&
  a.expenseDate === b.expenseDate &&
  a.paidTime === b.paidTime &&
  a.photoUri === b.photoUri &&
  a.writes === b.writes;
