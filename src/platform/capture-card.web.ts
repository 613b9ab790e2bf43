import type * as phone from './capture-card';

/** A browser has no files: the address holds the picture itself. */
export const captureCard: typeof phone.captureCard = async (view) => {
  try {
    // The drawing engine is large, and most people never need it.
    const { captureRef } = await import('react-native-view-shot');
    return (await captureRef(view, { format: 'png', quality: 1, result: 'data-uri' })) || null;
  } catch {
    return null;
  }
};
