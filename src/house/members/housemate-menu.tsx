import { useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { memberOf } from '@/core/groups/find-member';
import { isPlaceholder } from '@/core/groups/members';
import { housemateName } from '@/core/groups/people';
import { useActiveMembers, useSession } from '@/core/session/session-provider';
import { NotFoundSheet } from '@/shell/fallback/not-found';
import { MemberMenu } from './member-menu';
import { housemateAvatar, housemateCaption, type MenuProps } from './member-words';
import { PlaceholderMenu } from './placeholder-menu';

/** What can be done about one housemate: a person with an account, or a spot that waits for one. */
export function HousemateMenu() {
  const { userId } = useLocalSearchParams<{ userId?: string }>();
  const { house } = useSession();
  const present = memberOf(useActiveMembers(), userId);
  // Whoever has just been removed stays on the menu until it has closed.
  const [member, setMember] = useState(present);
  if (present && present !== member) setMember(present);
  if (!house || !member) return <NotFoundSheet title="Housemate" />;

  const name = housemateName(member);
  const menu: MenuProps = {
    house,
    member,
    firstName: member.short_name || 'Housemate',
    card: {
      kind: 'line',
      title: name,
      caption: housemateCaption(member),
      person: housemateAvatar(member),
    },
  };
  return isPlaceholder(member.profile) ? <PlaceholderMenu {...menu} /> : <MemberMenu {...menu} />;
}
