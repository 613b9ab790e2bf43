import { useRootNavigationState, useRouter, useSegments } from 'expo-router';
import { type ReactNode, useEffect, useRef } from 'react';
import { Alert } from 'react-native';
import { useSession } from '@/core/session/session-provider';
import { allowProblems, enqueueAppAlert, subscribeAppAlert } from './alert-store';

/** A browser is still on its way back from the last alert, and would take the next one with it. */
const NEXT_ALERT_MS = 300;

/** Opens the alert screen whenever an alert waits, also for those that the app's packages hand to the system. */
export function AppAlertProvider({ children }: { children: ReactNode }) {
  const router = useRouter();
  const segments: readonly string[] = useSegments();
  const navigable = useRootNavigationState()?.key !== undefined;
  const alertOpen = segments[0] === 'app-alert';

  const closedAt = useRef(0);
  useEffect(() => {
    if (!alertOpen) return;
    return () => {
      closedAt.current = Date.now();
    };
  }, [alertOpen]);

  useEffect(() => {
    const system = Alert.alert;
    Alert.alert = enqueueAppAlert;
    return () => {
      Alert.alert = system;
    };
  }, []);

  useEffect(() => {
    if (!navigable || alertOpen) return;
    let opening: ReturnType<typeof setTimeout>;
    const open = (alert: unknown) => {
      clearTimeout(opening);
      if (!alert) return;
      const wait = closedAt.current + NEXT_ALERT_MS - Date.now();
      if (wait > 0) opening = setTimeout(() => open(alert), wait);
      else router.navigate('/app-alert');
    };
    const unsubscribe = subscribeAppAlert(open);
    return () => {
      unsubscribe();
      clearTimeout(opening);
    };
  }, [navigable, alertOpen, router]);

  const userId = useSession().session?.user.id;
  useEffect(() => {
    if (userId) allowProblems();
  }, [userId]);

  return children;
}
