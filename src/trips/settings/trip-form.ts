import { useEffect, useState } from 'react';
import { fetchGroup, updateGroupSettings } from '@/core/groups/groups';
import type { GroupRecord, GroupSettings } from '@/core/records';
import { dateStr } from '@/money/dates';
import { amountText } from '@/money/money';
import { typedCents } from '@/money/per-person-amounts';
import { countTripExpenses, updateTrip } from '../model/trip-data';

export type TripSettingsForm = {
  name: string;
  destination: string;
  start: string;
  end: string | null;
  /** As stored, until one is picked. */
  cover: string;
  currency: string;
  membersCanInvite: boolean;
  /** Dollars, as typed. Nothing means the amount that the empty field shows. */
  alert: string;
};

export const formOf = ({ name, currency, created_at, settings }: GroupRecord): TripSettingsForm => ({
  name,
  destination: settings.destination ?? '',
  start: settings.start_date ?? dateStr(new Date(created_at)),
  end: settings.end_date ?? null,
  cover: settings.cover ?? '',
  currency,
  membersCanInvite: settings.members_can_invite !== false,
  alert: typeof settings.expense_alert_cents === 'number' ? amountText(settings.expense_alert_cents) : '',
});

/** The stored settings with the form's in place of the old; what the form knows nothing of stays. */
function settingsOf(form: TripSettingsForm, stored: GroupSettings): GroupSettings {
  const { end_date: _, ...kept } = stored;
  return {
    ...kept,
    start_date: form.start,
    ...(form.end && { end_date: form.end }),
    destination: form.destination.trim() || null,
    cover: form.cover.trim() || null,
    members_can_invite: form.membersCanInvite,
    expense_alert_cents: form.alert.trim() ? typedCents(form.alert) : null,
  };
}

/** Saves what differs from the form as it was opened; what others have changed since stays. */
export async function saveTrip(
  trip: GroupRecord,
  opened: TripSettingsForm,
  form: TripSettingsForm,
  currencyFree: boolean,
): Promise<void> {
  const stored = (await fetchGroup(trip.id)) ?? trip;
  const touched = Object.entries(form).filter(([key, value]) => value !== opened[key as keyof typeof opened]);
  const next: TripSettingsForm = { ...formOf(stored), ...Object.fromEntries(touched) };
  await updateTrip(trip.id, { name: next.name.trim(), settings: settingsOf(next, stored.settings) });
  if (currencyFree && next.currency !== stored.currency) {
    await updateGroupSettings(trip.id, { currency: next.currency });
  }
}

/** How many expenses the trip has; null while that is unknown. Counted anew with every load of the trip. */
export function useExpenseCount(trip: GroupRecord): number | null {
  const [counted, setCounted] = useState<{ trip: GroupRecord; count: number } | null>(null);
  useEffect(() => {
    let current = true;
    countTripExpenses(trip.id).then(
      (count) => current && setCounted({ trip, count }),
      () => current && setCounted(null),
    );
    return () => {
      current = false;
    };
  }, [trip]);
  return counted && counted.trip.id === trip.id ? counted.count : null;
}
