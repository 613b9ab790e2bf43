import { useNavigation } from 'expo-router';
import { useEffect, useRef } from 'react';
import { BackHandler } from 'react-native';

/**
 * For what lies over the rest of its screen: while it is open, the way back is its own, and the topmost comes first.
 * In a browser that is Escape and the back button.
 */
export function useLayer(open: boolean, onBack: () => void): void {
  const navigation = useNavigation();
  const latest = useRef({ onBack, navigation });
  useEffect(() => {
    latest.current = { onBack, navigation };
  });
  useEffect(() => {
    if (!open) return;
    const back = BackHandler.addEventListener('hardwareBackPress', () => {
      // Another screen has come over it since.
      if (!latest.current.navigation.isFocused()) return false;
      latest.current.onBack();
      return true;
    });
    return () => back.remove();
  }, [open]);
}

/** The same for a screen that lies over others: the navigator knows its way back. */
export function useScreenLayer(_inFront: boolean, _onBack: () => void): void {}

/** Tells that another screen stands in front, for which the second half of a double press is not meant. */
export function noteNewFront(): void {}

/** For what is to hear of the way back, also on the first page of all: a browser would leave the app unasked there. */
export function keepInApp(): void {}
