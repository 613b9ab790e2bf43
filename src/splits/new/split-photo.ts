/** The photo of a split in its form: chosen there, or stored with the split. */
export type SplitFormPhoto =
  { kind: 'new'; uri: string; base64: string } | { kind: 'saved'; path: string } | null;

/** What is left to do about the photo once the split is saved. */
export type SplitPhotoStep =
  | { action: 'upload'; base64: string; replacing: string | null }
  | { action: 'clear'; path: string }
  | { action: 'none' };

export function splitPhotoPlan(stored: string | null, photo: SplitFormPhoto): SplitPhotoStep {
  if (photo?.kind === 'new') return { action: 'upload', base64: photo.base64, replacing: stored };
  return stored && !photo ? { action: 'clear', path: stored } : { action: 'none' };
}

/** Tells one photo from another. */
export const splitPhotoKey = (photo: SplitFormPhoto): string | null =>
  photo && (photo.kind === 'new' ? photo.uri : photo.path);
