import { useEffect, useState } from 'react';
import { Keyboard, useWindowDimensions } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { MAX_FONT_SCALE } from '../base/font-scale';
import { textScale } from '../base/scaled-text';

/** For title, buttons and one field between them, in usual letters. */
const LEAST_HEIGHT = 200;

/**
 * How high a sheet may be, and whether that is too low for anything but its title to stand still: above a keyboard,
 * words and buttons in large letters would leave no room for the field that is typed into.
 */
export function useSheetRoom(): { maxHeight: number; isLow: boolean } {
  const { height } = useWindowDimensions();
  const { top } = useSafeAreaInsets();
  const keyboard = useKeyboardHeight();
  const maxHeight = Math.max(0, (height - top - keyboard) * 0.88);
  return { maxHeight, isLow: maxHeight < LEAST_HEIGHT * Math.min(textScale(), MAX_FONT_SCALE) };
}

function useKeyboardHeight(): number {
  const [height, setHeight] = useState(0);
  useEffect(() => {
    const shown = Keyboard.addListener('keyboardDidShow', (event) => setHeight(event.endCoordinates.height));
    const hidden = Keyboard.addListener('keyboardDidHide', () => setHeight(0));
    return () => {
      shown.remove();
      hidden.remove();
    };
  }, []);
  return height;
}
