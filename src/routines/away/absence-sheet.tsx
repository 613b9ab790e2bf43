/*
 * Finds the absence named in the route within the house's log and shows either the editor or a
 * line that says why it can't be changed. The checks run in order: failed load, still loading,
 * gone, wholly settled, not allowed. During a write the absence last found stands in for the
 * stored one, so a reload can't pull the editor away before it has finished.
 */
import { router, useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { recordId } from '@/core/backend/record-id';
import { useFocusData } from '@/core/data/use-focus-data';
import { isAdminOf } from '@/core/groups/find-member';
import { useActiveMembers, useSession } from '@/core/session/session-provider';
import { goBackOr, useLeave } from '@/shell/navigation/leave';
import { colors, Screen, SheetHeader, Text } from '@/ui';
import { SkeletonText } from '@/ui/skeletons';
import { RetryBanner } from '@/ui/states';
import { type AbsenceRecord, fetchAwayLog, settledPartOf } from './absence-data';
import { AbsenceEditor } from './absence-editor';

/** Changes or deletes one absence. */
export function AbsenceSheet() {
  return (
    <Screen fit>
      <SheetHeader title="Edit absence" onClose={close} />
      <Content id={recordId(useLocalSearchParams().id)} />
    </Screen>
  );
}

const close = () => goBackOr('/presence');

function Content({ id }: { id: string | null }) {
  const { house, session } = useSession();
  const members = useActiveMembers();
  const houseId = house?.id;
  // Without a house there is nothing to ask for, and the log stays null.
  const log = useFocusData(async () => (houseId ? fetchAwayLog(houseId) : null), [houseId]);
  const [writing, setWriting] = useState(false);
  const [last, setLast] = useState<AbsenceRecord | null>(null);
  const leave = useLeave('/presence');

  const found = log.data?.absences.find((absence) => absence.id === id) ?? null;
  // Sets state while rendering, which ends at once because `found` equals `last` the next time. It
  // stops during a write, and so `last` keeps the record as it was when the write began.
  if (!writing && found !== last) setLast(found);
  // What is being written may be gone or cut already; the editor stays until it closes by itself.
  const absence = writing ? last : found;

  // Only a first load that failed ends here; with older data at hand the editor stays.
  if (!log.data && log.error) {
    return <RetryBanner message="Couldn't load this absence." onRetry={log.refresh} />;
  }
  // A missing house isn't waited for: it falls through to the line below.
  if (!session || (house && !log.data)) return <SkeletonText lines={3} />;
  if (!house || !log.data || !absence) return <Line text="This absence has been deleted." />;
  // Left out during a write, when a reload may bring a later locked day than the editor started
  // with.
  if (!writing && settledPartOf(absence, log.data.lockedThrough) === 'all') {
    return <Line text="This absence is in a settled period, so it stays as it is." />;
  }
  const viewerId = session.user.id;
  const isAdmin = isAdminOf(members, viewerId);
  // Members may edit their own absences, admins those of everybody.
  if (!isAdmin && absence.user_id !== viewerId) {
    return <Line text="Only they or an admin can change this absence." />;
  }
  return (
    <AbsenceEditor
      // Begins anew once somebody else has changed it: their days must not be saved over unseen.
      key={`${absence.id} ${absence.updated_at}`}
      absence={absence}
      log={log.data}
      house={house}
      members={members}
      viewerId={viewerId}
      isAdmin={isAdmin}
      onWriting={setWriting}
      onOpen={(other) => router.setParams({ id: other.id })}
      onClose={leave}
    />
  );
}

const Line = ({ text }: { text: string }) => <Text color={colors.textMuted}>{text}</Text>;
