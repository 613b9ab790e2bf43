/*
 * Offers the members who could take over the house and makes the tapped one an admin. The rows,
 * their captions and the dismissal of the sheet all hang on chosen, which holds the id of the
 * member being promoted and is null at rest. Two ways lead to onPicked: a hand-over that succeeds,
 * and a change in the active members that makes a successor needless while the sheet stands open.
 */
import { useEffect, useState } from 'react';
import { memberPhoto } from '@/core/groups/member-faces';
import { housemateName } from '@/core/groups/people';
import type { GroupMemberRecord } from '@/core/records';
import { useActiveMembers, useSession } from '@/core/session/session-provider';
import { ErrorText, Group, ListRow, Sheet, space } from '@/ui';
import { showToast } from '@/ui/toasts';
import { needsSuccessor, setHouseRole, successors } from './house-role';

type SuccessorSheetProps = {
  visible: boolean;
  houseId: string;
  userId: string;
  onClose: () => void;
  /** Somebody else runs the house now, or nobody is left who could. */
  onPicked: () => void;
};

/** The only admin hands the house on. */
export function SuccessorSheet({ visible, houseId, userId, onClose, onPicked }: SuccessorSheetProps) {
  const { refreshHouse } = useSession();
  const active = useActiveMembers();
  const candidates = successors(active, userId);
  const [chosen, setChosen] = useState<string | null>(null);
  const [failed, setFailed] = useState(false);

  // The others may leave meanwhile, or another of them become an admin.
  const settled = visible && chosen === null && !needsSuccessor(active, userId);
  // Runs again when onPicked changes identity while settled holds, so a caller does best to pass a
  // stable function or to hide the sheet in it.
  useEffect(() => {
    if (settled) onPicked();
  }, [settled, onPicked]);

  // Chosen stays set across the refresh, which keeps settled false; otherwise the new admin in the
  // refreshed list would set off the effect above before the toast is shown.
  async function handOver(member: GroupMemberRecord): Promise<void> {
    // A tap on another row does nothing while one promotion is under way.
    if (chosen) return;
    setChosen(member.user_id);
    setFailed(false);
    try {
      await setHouseRole(houseId, member.user_id, 'admin');
    } catch {
      // With chosen back at null the rows answer again, and the sheet can be dismissed.
      setFailed(true);
      setChosen(null);
      return;
    }
    await refreshHouse();
    setChosen(null);
    showToast(`${member.short_name || 'Housemate'} is now an admin`);
    onPicked();
  }

  return (
    <Sheet
      visible={visible}
      size="medium"
      title="Pick a new admin"
      subtitle="You’re the only admin. Someone has to run the house after you leave."
      dismissible={chosen === null}
      onClose={() => {
        // The state outlives a closing that merely turns visible off, so an old error would greet
        // the next opening.
        setFailed(false);
        onClose();
      }}
    >
      {failed && (
        <ErrorText style={{ marginBottom: space[3], textAlign: 'center' }}>
          Couldn’t make them an admin. Tap a name to try again.
        </ErrorText>
      )}
      <Group style={{ marginBottom: 0 }}>
        {candidates.map((member) => (
          <ListRow
            key={member.user_id}
            avatar={{ name: housemateName(member), imageUrl: memberPhoto(member) }}
            title={housemateName(member)}
            caption={captionOf(member, chosen)}
            accessibilityLabel={`Make ${housemateName(member)} the admin`}
            onPress={() => void handOver(member)}
          />
        ))}
      </Group>
    </Sheet>
  );
}

function captionOf({ user_id, profile }: GroupMemberRecord, chosen: string | null): string | undefined {
  // The progress text takes the place of the username; a member without one has no caption at
  // rest.
  if (user_id === chosen) return 'Making them admin…';
  return profile?.username ? `@${profile.username}` : undefined;
}
