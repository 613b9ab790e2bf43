/*
 * Lets the user pick a new last day for one alert and stores it. The alert is fetched by id, and
 * loadPhase turns the outcome into a single phase that selects what the sheet draws. The day on
 * display is worked out at render from the user's pick and the stored expiry, and saving writes
 * that same day before closing.
 */
import { useState } from 'react';
import { loadPhase } from '@/core/data/load-phase';
import { useFocusData } from '@/core/data/use-focus-data';
import { addDays, dateStr, todayStr } from '@/money/dates';
import { showProblem } from '@/shell/alerts';
import { NotFoundState } from '@/shell/fallback/not-found';
import { useLeave } from '@/shell/navigation/leave';
import { Button, OfflineNotice, Screen, SheetHeader, space } from '@/ui';
import { DatePicker } from '@/ui/days';
import { SkeletonText } from '@/ui/skeletons';
import { fetchAlert, updateAlertExpiry } from './alert-data';
import { alertExpiryFromDate } from './alert-rules';

/** Moves the last day of an alert. */
export function AlertUntil({ id }: { id: string | null }) {
  const close = useLeave('/alerts');
  const {
    data: alert,
    loading,
    error,
    refresh,
  } = useFocusData(async () => (id ? fetchAlert(id) : null), [id]);
  const [picked, setPicked] = useState<string | null>(null);
  const [saving, setSaving] = useState(false);
  const phase = loadPhase({ found: alert !== null, loading, error });

  const tomorrow = addDays(todayStr(), 1);
  const current = alert?.expires_at ? dateStr(new Date(alert.expires_at)) : null;
  // The user's pick wins, then the stored day if it can still be chosen, else tomorrow. If today
  // is the 10th, an alert that ended on the 8th shows the 11th, and Save is enabled at once
  // because the two differ. The comparison is between strings, so it needs day strings that sort
  // in calendar order.
  const shown = picked ?? (current && current >= tomorrow ? current : tomorrow);

  async function save(): Promise<void> {
    if (!alert) return;
    setSaving(true);
    try {
      await updateAlertExpiry(alert.id, alertExpiryFromDate(shown));
      close();
    } catch (thrown) {
      showProblem({
        title: 'Couldn’t change the end date',
        nothingChanged: 'The alert keeps its old date.',
        error: thrown,
        ghost: 'calendar',
        retry: () => void save(),
      });
    }
    // Reached after success and failure alike, because the catch above does not rethrow.
    setSaving(false);
  }

  return (
    <Screen fit style={{ gap: space[4] }}>
      <SheetHeader title="Show until" onClose={close} />
      {phase === 'notFound' && <NotFoundState />}
      {phase === 'offline' && <OfflineNotice error={error} onRetry={refresh} />}
      {(phase === 'offline' || phase === 'loading') && <SkeletonText lines={3} />}
      {phase === 'ready' && (
        <>
          <DatePicker
            value={shown}
            onChange={setPicked}
            chips="none"
            trigger="icon"
            accessibilityLabel="Show until"
            minimumDate={tomorrow}
          />
          <Button title="Save" disabled={shown === current} loading={saving} onPress={() => void save()} />
        </>
      )}
    </Screen>
  );
}
