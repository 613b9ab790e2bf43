import { Redirect } from 'expo-router';

/** Announcements link here. */
export default function Feedback() {
  return <Redirect href="/chat/new?kind=help" />;
}
