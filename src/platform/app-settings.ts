import { Linking } from 'react-native';

/** Opens this app's page of the phone's settings; null where there is none. */
export const openAppSettings: (() => void) | null = () => void Linking.openSettings().catch(() => {});
