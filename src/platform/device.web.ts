import Constants from 'expo-constants';

export const appVersion: string | null = Constants.expoConfig?.version ?? null;
export const platformName = 'web';
export const system = { name: 'web', version: '' };
