import { useLocalSearchParams } from 'expo-router';
import { recordId } from '@/core/backend/record-id';
import { FriendRow } from '@/friends/page/friend-row';

export default function FriendRoute() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <FriendRow friendId={recordId(id)} />;
}
