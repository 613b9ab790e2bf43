import Constants from 'expo-constants';
import { Platform } from 'react-native';

/** As the build was given it. */
export const appVersion: string | null = Constants.expoConfig?.version ?? null;

/** "android 35", with the API level. */
export const platformName = `${Platform.OS} ${Platform.Version}`;

/** What runs the app, with the version by which people know it: "android", "15". */
export const system = { name: Platform.OS as string, version: releaseOf(Platform.constants) };

function releaseOf(constants: object): string {
  return 'Release' in constants ? String(constants.Release) : String(Platform.Version);
}
