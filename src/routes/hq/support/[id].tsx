import { useLocalSearchParams } from 'expo-router';
import { recordId } from '@/core/backend/record-id';
import { HqSupportThread } from '@/feedback/hq/hq-support-thread';

export default function HqSupportThreadRoute() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <HqSupportThread threadId={recordId(id)} />;
}
