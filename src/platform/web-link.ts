import { openBrowserAsync } from 'expo-web-browser';

/** The props that make a text a link to a web page. */
export const webLink = (address: string): { onPress?: () => void } => ({
  onPress: () => void openBrowserAsync(address).catch(() => {}),
});
