/*
 * Lists the maker's tools: sending an announcement, the support and announcement rows, and a test
 * of crash reporting. The test offers a handled error or a real crash, and it needs crash
 * reporting to be on in this build.
 */
import { router } from 'expo-router';
import { Alert } from 'react-native';
import { crashReportingOn, nativeCrash, reportHandled } from '@/core/crash-reports';
import { HqAnnouncementsRow, HqSupportRow } from '@/feedback';
import { Group, ListRow } from '@/ui';
import { showToast } from '@/ui/toasts';

/** What only the maker's own people see. */
export function HqGroup() {
  return (
    <Group title="Hovi HQ">
      <ListRow
        icon="megaphone-outline"
        title="Send an announcement"
        onPress={() => router.push('/announce')}
      />
      <HqSupportRow />
      <HqAnnouncementsRow />
      <ListRow
        icon="bug-outline"
        title="Send a test crash"
        caption={crashReportingOn ? undefined : 'No DSN in this build — nothing would be sent'}
        onPress={testCrashReports}
      />
    </Group>
  );
}

function testCrashReports(): void {
  // The row can still be pressed when reporting is off, so the press is answered with a toast and
  // neither test is offered.
  if (!crashReportingOn) {
    showToast('No Sentry DSN in this build');
    return;
  }
  Alert.alert('Test crash reporting', 'Both should appear in Sentry within a minute.', [
    { text: 'Cancel', style: 'cancel' },
    {
      text: 'Send an error',
      onPress: () => {
        // The time in the message tells one test from the next. The error is reported without
        // being thrown, so the app runs on.
        const error = new Error(`Hovi test error — ${new Date().toISOString()}`);
        reportHandled(error, { source: 'hovi-hq' });
        showToast('Test error sent');
      },
    },
    { text: 'Crash the app', style: 'destructive', onPress: nativeCrash },
  ]);
}
