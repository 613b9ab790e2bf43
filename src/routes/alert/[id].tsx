import { useLocalSearchParams } from 'expo-router';
import { recordId } from '@/core/backend/record-id';
import { AlertDetail } from '@/messages/alerts/alert-detail';

export default function AlertRoute() {
  return <AlertDetail id={recordId(useLocalSearchParams().id)} />;
}
