import { useEffect, useRef } from 'react';
import { Keyboard, type View } from 'react-native';

/** By then the list has grown by the new row. */
const GROWN_MS = 80;

/**
 * For a list that grows while its user types. `keepInView` tells the callback where the add row ends and where the
 * keyboard begins, both from the top of the screen; the callback scrolls.
 */
export function useAddRowInView(onMeasured: (bottom: number, keyboardTop: number) => void) {
  const boxRef = useRef<View>(null);
  const keyboardTop = useRef<number | null>(null);
  useEffect(() => {
    const shown = Keyboard.addListener('keyboardDidShow', ({ endCoordinates }) => {
      keyboardTop.current = endCoordinates.screenY;
    });
    const hidden = Keyboard.addListener('keyboardDidHide', () => {
      keyboardTop.current = null;
    });
    return () => {
      shown.remove();
      hidden.remove();
    };
  }, []);

  const keepInView = () => {
    setTimeout(() => {
      boxRef.current?.measureInWindow((_x, y, _width, height) => {
        if (keyboardTop.current !== null) onMeasured(y + height, keyboardTop.current);
      });
    }, GROWN_MS);
  };
  return { boxRef, keepInView };
}
