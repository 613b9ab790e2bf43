import { useFocusEffect } from 'expo-router';
import { useCallback, useState } from 'react';
import type { PublicProfile } from '@/core/people/profiles';
import type { LedgerFriendRecord } from '@/money/records';
import {
  fetchGroupsTogether,
  fetchLastReminder,
  fetchOpenInvite,
  type GroupTogetherRow,
  type OpenLedgerInvite,
} from '../ledger/direct-ledger-data';

type Person = {
  accountId: string | null;
  profile: PublicProfile | null;
  row: LedgerFriendRecord | null;
  viewerId: string;
};

/** What a person's page shows beside the ledger. `undefined` means not known yet. */
export function useFriendExtras({ accountId, profile, row, viewerId }: Person) {
  const [groups, setGroups] = useState<GroupTogetherRow[]>([]);
  const [invite, setInvite] = useState<OpenLedgerInvite | null>();
  const [lastReminded, setLastReminded] = useState<string | null>();

  useFocusEffect(
    useCallback(() => {
      let current = true;
      const keep = <Value>(read: Promise<Value>, set: (value: Value) => void, failed: () => void) =>
        read.then(
          (value) => current && set(value),
          () => current && failed(),
        );

      if (accountId && profile) keep(fetchGroupsTogether(accountId), setGroups, () => {});
      else setGroups([]);

      const linkedId = row?.linked_user_id;
      if (linkedId && viewerId) {
        keep(fetchLastReminder(viewerId, linkedId), setLastReminded, () => setLastReminded(null));
      }

      if (row && !linkedId) keep(fetchOpenInvite(row.id), setInvite, () => setInvite(null));
      else setInvite(null);

      return () => {
        current = false;
      };
    }, [accountId, profile, row, viewerId]),
  );

  return { groups, invite, lastReminded, setLastReminded };
}
