import { useLocalSearchParams } from 'expo-router';
import { AcceptFriendInvite } from '@/friends/adding/accept-invite';

export default function FriendInviteRoute() {
  const { code } = useLocalSearchParams<{ code: string }>();
  return <AcceptFriendInvite code={code} />;
}
