import type { ImageURISource } from 'react-native';

/** For `defaultSource` of a photo that lies over something else. */
export const atOnce = (_uri: string): ImageURISource | undefined => undefined;
