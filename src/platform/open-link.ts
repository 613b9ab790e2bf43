import { openBrowserAsync } from 'expo-web-browser';
import { Linking } from 'react-native';

/** Shows a web page over the app; fails when nothing can show it. */
export async function openPage(address: string): Promise<void> {
  await openBrowserAsync(address);
}

/** Hands an address to the app that takes it: a mail to write, a page of a social network. Fails without one. */
export async function openElsewhere(address: string): Promise<void> {
  await Linking.openURL(address);
}

/** Whether a page opens only straight from a press, and so cannot wait for a sheet to go. */
export const pagesNeedPress: boolean = false;
