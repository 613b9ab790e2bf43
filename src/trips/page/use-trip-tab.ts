import { router, useLocalSearchParams } from 'expo-router';
import { useEffect, useRef, useState } from 'react';
import { recordId } from '@/core/backend/record-id';
import { fetchChecklistItem } from '@/routines/checklist';
import { useGone } from '@/ui/base/use-gone';
import type { IconName } from '@/ui/icons/icon';

export const TRIP_TABS = [
  { key: 'expenses', label: 'Expenses', icon: 'receipt-outline' },
  { key: 'people', label: 'People', icon: 'people-outline' },
  { key: 'checklist', label: 'Checklist', icon: 'checkmark-done' },
] as const satisfies readonly { key: string; label: string; icon: IconName }[];
type Tab = (typeof TRIP_TABS)[number]['key'];

/** So long a page takes to come in; only then does a link lead on from it. */
export const LINK_DELAY_MS = 350;

export const openTalk = (tripId: string) =>
  router.push({ pathname: '/trip-comms', params: { group: tripId } });
export const openItem = (tripId: string, item: string) =>
  router.push({ pathname: '/checklist-item', params: { group: tripId, item } });

/** The tab that shows; a link can name it, and can lead on to the trip's talk. */
export function useTripTab(tripId: string) {
  const { tab: named, item } = useLocalSearchParams();
  const itemId = recordId(item);
  const gone = useGone();
  const known = TRIP_TABS.find(({ key }) => key === named)?.key;
  const [tab, setTab] = useState<Tab>(known ?? 'expenses');
  const [lastNamed, setLastNamed] = useState(named);
  if (named !== lastNamed) {
    setLastNamed(named);
    if (known) setTab(known);
  }
  const talkAsked = useRef(false);
  useEffect(() => {
    if (named === 'comms') {
      const timer = setTimeout(() => {
        talkAsked.current = true;
        router.setParams({ tab: undefined });
      }, LINK_DELAY_MS);
      return () => clearTimeout(timer);
    }
    // Only once the address says so no more: a browser's way back would open the talk again.
    if (!talkAsked.current) return;
    talkAsked.current = false;
    openTalk(tripId);
  }, [named, tripId]);
  useEffect(() => {
    if (named !== 'checklist' || !itemId) return;
    const timer = setTimeout(() => {
      router.setParams({ item: undefined });
      // The link stands for a moment only; what it has led to goes on while the page is there.
      void fetchChecklistItem(itemId)
        .catch(() => null)
        .then((found) => {
          if (found && !gone.current) openItem(tripId, itemId);
        });
    }, LINK_DELAY_MS);
    return () => clearTimeout(timer);
  }, [named, itemId, tripId, gone]);
  return [tab, setTab] as const;
}
