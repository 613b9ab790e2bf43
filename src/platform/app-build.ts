import { nativeBuildVersion } from 'expo-application';
import { updateId } from 'expo-updates';

/** Another one after each update of the app, from the store or over the air. */
export const appBuild: string = updateId ?? nativeBuildVersion ?? '';
