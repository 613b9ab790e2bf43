import type { RefObject } from 'react';
import type { View } from 'react-native';
import { captureRef } from 'react-native-view-shot';

/** A picture (PNG) of a mounted view, as the address of a file; null when none can be made. */
export async function captureCard(view: RefObject<View | null>): Promise<string | null> {
  try {
    const path = await captureRef(view, { format: 'png', quality: 1, result: 'tmpfile' });
    if (!path) return null;
    return path.includes('://') ? path : `file://${path}`;
  } catch {
    return null;
  }
}
