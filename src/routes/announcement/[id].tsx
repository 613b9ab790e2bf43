import { useLocalSearchParams } from 'expo-router';
import { recordId } from '@/core/backend/record-id';
import { AnnouncementScreen } from '@/messages/announcements/announcement';

export default function AnnouncementRoute() {
  return <AnnouncementScreen id={recordId(useLocalSearchParams().id)} />;
}
