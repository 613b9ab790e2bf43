import Constants from 'expo-constants';
import * as Device from 'expo-device';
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

export async function getPushToken(projectId: string): Promise<string> {
  return (await Notifications.getExpoPushTokenAsync({ projectId })).data;
}

export type PushPermission = { granted: boolean; canAskAgain: boolean };

export const readPushPermission = (): Promise<PushPermission> => Notifications.getPermissionsAsync();

export const askPushPermission = (): Promise<PushPermission> =>
  Notifications.requestPermissionsAsync({
    ios: { allowAlert: true, allowBadge: true, allowSound: true },
  });

export async function createPushChannel(id: string, name: string, lightColor: string): Promise<void> {
  const importance = Notifications.AndroidImportance.DEFAULT;
  await Notifications.setNotificationChannelAsync(id, { name, importance, lightColor });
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
