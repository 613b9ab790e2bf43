/*
 * Draws a wrapping row of people as chips, after an "Anyone" chip. It keeps no state: the chosen
 * ids come in as props and presses go out through two callbacks, so one component serves several
 * filters.
 */
import { memberOf } from '@/core/groups/find-member';
import { memberPhoto } from '@/core/groups/member-faces';
import { isPlaceholder } from '@/core/groups/members';
import type { GroupMemberRecord } from '@/core/records';
import { isMe } from '@/money/person-labels';
import { Avatar, avatarSize, Chip } from '@/ui';
import { Chips } from './section';

type PeopleChipsProps = {
  ids: string[];
  /**
   * Empty means no narrowing, and then "Anyone" is the selected chip.
   */
  chosen: readonly string[];
  members: readonly GroupMemberRecord[];
  /** Shown as "You". */
  me?: string | null;
  onAnyone: () => void;
  onToggle: (userId: string) => void;
};

/** People to choose among, behind a chip that chooses nobody in particular. */
export function PeopleChips({ ids, chosen, members, me, onAnyone, onToggle }: PeopleChipsProps) {
  return (
    <Chips>
      <Chip label="Anyone" icon="people-outline" selected={chosen.length === 0} onPress={onAnyone} />
      {ids.map((id) => {
        // An id may have no member record, so each use below has a fallback. `||` also replaces an
        // empty name, which `??` would let through as a blank chip.
        const member = memberOf(members, id);
        return (
          <Chip
            key={id}
            label={isMe(id, me) ? 'You' : member?.short_name || 'Someone'}
            leading={
              <Avatar
                id={id}
                name={member?.full_name || 'Someone'}
                size={avatarSize.xs + 4}
                imageUrl={memberPhoto(member)}
                placeholder={isPlaceholder(member?.profile)}
              />
            }
            selected={chosen.includes(id)}
            onPress={() => onToggle(id)}
          />
        );
      })}
    </Chips>
  );
}
