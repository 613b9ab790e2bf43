import { useKeyboardState } from 'react-native-keyboard-controller';

/** Whether the on-screen keyboard is up. */
export const useKeyboardOpen = (): boolean => useKeyboardState(({ isVisible }) => isVisible);
