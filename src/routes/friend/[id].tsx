import { useLocalSearchParams } from 'expo-router';
import { recordId } from '@/core/backend/record-id';
import { FriendRowScreen } from '@/friends/page/friend-row';

export default function FriendRoute() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <FriendRowScreen friendId={recordId(id)} />;
}
