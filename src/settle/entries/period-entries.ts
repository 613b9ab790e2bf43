import { router } from 'expo-router';
import type { ExpenseRecord } from '@/core/records';
import type { SettlePeople } from '../people';
import { type EntriesFilter, showEntries } from './entries-store';

/** What the cards of an open period open: its expenses by person, by category, or all. */
export function periodEntries(expenses: readonly ExpenseRecord[], who: SettlePeople, isTrip: boolean) {
  const open = (filter: EntriesFilter) => {
    showEntries({ filter, expenses, who, groupType: isTrip ? 'trip' : 'house' });
    router.push('/person-entries');
  };
  return {
    onOpenPerson: (userId: string) => open({ kind: 'payer', userId }),
    onOpenCategory: (key: string) => open({ kind: 'category', key }),
    onOpenAll: () => open({ kind: 'all' }),
  };
}
