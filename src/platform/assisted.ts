import { AccessibilityInfo } from 'react-native';

let reader = false;
const note = (on: boolean) => {
  reader = on;
};
AccessibilityInfo.isScreenReaderEnabled().then(note, () => {});
AccessibilityInfo.addEventListener('screenReaderChanged', note);

/** Whether somebody listens to the app, or goes by keyboard, and so needs more time than others. */
export const isAssisted = (): boolean => reader;
