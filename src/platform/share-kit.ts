/** What shares pictures on a phone, loaded when it is first needed; null where it is missing. */
export const loadShareKit = () => import('react-native-share').catch(() => null);
