import Constants from 'expo-constants';
import { Platform } from 'react-native';

/** As the build was given it. */
export const appVersion: string | null = Constants.expoConfig?.version ?? null;

/** "android 35", with the API level. */
export const platformName = `${Platform.OS} ${Platform.Version}`;
