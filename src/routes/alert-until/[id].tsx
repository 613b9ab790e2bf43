import { useLocalSearchParams } from 'expo-router';
import { recordId } from '@/core/backend/record-id';
import { AlertUntil } from '@/messages/alerts/alert-until';

export default function AlertUntilRoute() {
  return <AlertUntil id={recordId(useLocalSearchParams().id)} />;
}
