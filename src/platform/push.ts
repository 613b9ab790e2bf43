import Constants from 'expo-constants';
import * as Device from 'expo-device';
import { requireNativeModule } from 'expo-modules-core';
import * as Notifications from 'expo-notifications';

/** Browsers take no pushes. */
export const pushesSupported: boolean = true;

/** Whether this device can receive pushes at all; emulators cannot. */
export const canReceivePushes = () => Device.isDevice;

/** The push service's project of this build; a build may have none. */
export function pushProjectId(): string | null {
  const extra = Constants.expoConfig?.extra as { eas?: { projectId?: string } } | undefined;
  return extra?.eas?.projectId ?? Constants.easConfig?.projectId ?? null;
}

type TokenModule = { getDevicePushTokenAsync: () => Promise<string> };

export async function getPushToken(projectId: string): Promise<string> {
  // Asked for through the kit, it would fail until the app restarts once it has failed.
  const data = await requireNativeModule<TokenModule>('ExpoPushTokenManager').getDevicePushTokenAsync();
  return (
    await Notifications.getExpoPushTokenAsync({ projectId, devicePushToken: { type: 'android', data } })
  ).data;
}

type PushPermission = { granted: boolean; canAskAgain: boolean };

export const readPushPermission = (): Promise<PushPermission> => Notifications.getPermissionsAsync();

export const askPushPermission = (): Promise<PushPermission> =>
  Notifications.requestPermissionsAsync({
    ios: { allowAlert: true, allowBadge: true, allowSound: true },
  });

/** The one kind of notifications that the phone's settings list for the app. */
export const PUSH_CHANNEL = 'default';

export async function createPushChannel(name: string, lightColor: string): Promise<void> {
  const importance = Notifications.AndroidImportance.DEFAULT;
  await Notifications.setNotificationChannelAsync(PUSH_CHANNEL, { name, importance, lightColor });
}

export async function setBadge(count: number): Promise<void> {
  await Notifications.setBadgeCountAsync(count);
}

export const dismissDeliveredPushes = (): Promise<void> => Notifications.dismissAllNotificationsAsync();

/** Pushes that arrive while the app is open show like any other. */
export function showPushesWhileOpen(): void {
  Notifications.setNotificationHandler({
    handleNotification: async () => ({
      shouldShowBanner: true,
      shouldShowList: true,
      shouldPlaySound: true,
      shouldSetBadge: true,
    }),
  });
}

/** A press on a notification, with what the sender put into it. */
export type PushTap = { id: string; path?: unknown; notificationId?: unknown };

type PushEvents = {
  onTap: (tap: PushTap) => void;
  onArrival: () => void;
  /** The phone's service threw pushes away before the app got them. */
  onDropped: () => void;
  /** The phone's address for pushes, which can change at any time. */
  onToken: (token: string) => void;
};

export function followPushes({ onTap, onArrival, onDropped, onToken }: PushEvents): () => void {
  const followed = [
    Notifications.addNotificationResponseReceivedListener((response) => onTap(tapOf(response))),
    Notifications.addNotificationReceivedListener(onArrival),
    Notifications.addNotificationsDroppedListener(onDropped),
    Notifications.addPushTokenListener(({ data }) => onToken(String(data))),
  ];
  return () => {
    for (const subscription of followed) subscription.remove();
  };
}

/** The newest press that nobody has cleared; after a cold start, the one that opened the app. */
export function lastPushTap(): PushTap | null {
  const response = Notifications.getLastNotificationResponse();
  return response && tapOf(response);
}

export const clearLastPushTap = (): Promise<void> => Notifications.clearLastNotificationResponseAsync();

const tapOf = ({ notification }: Notifications.NotificationResponse): PushTap => ({
  ...notification.request.content.data,
  id: notification.request.identifier,
});
