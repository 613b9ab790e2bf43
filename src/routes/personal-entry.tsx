import { useLocalSearchParams } from 'expo-router';
import { recordId } from '@/core/backend/record-id';
import { PersonalEntryScreen } from '@/friends/entry/personal-entry';

export default function PersonalEntryRoute() {
  const { friend, name, kind } = useLocalSearchParams<{ friend?: string; name?: string; kind?: string }>();
  return <PersonalEntryScreen friend={recordId(friend)} name={name} kind={kind} />;
}
