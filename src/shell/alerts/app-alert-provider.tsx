import { useRootNavigationState, useRouter, useSegments } from 'expo-router';
import { type ReactNode, useEffect } from 'react';
import { Alert } from 'react-native';
import { enqueueAppAlert, subscribeAppAlert } from './alert-store';

/** Opens the alert screen whenever an alert waits, also for those that the app's packages hand to the system. */
export function AppAlertProvider({ children }: { children: ReactNode }) {
  const router = useRouter();
  const segments: readonly string[] = useSegments();
  const navigable = useRootNavigationState()?.key !== undefined;
  const alertOpen = segments[0] === 'app-alert';

  useEffect(() => {
    const system = Alert.alert;
    Alert.alert = enqueueAppAlert;
    return () => {
      Alert.alert = system;
    };
  }, []);

  useEffect(() => {
    if (!navigable) return;
    return subscribeAppAlert((alert) => {
      if (alert && !alertOpen) router.push('/app-alert');
    });
  }, [navigable, alertOpen, router]);

  return children;
}
