import { askForCamera, openPhoto, type PhotoSource } from '@/platform/photo-picker';

export type PickedPhoto = {
  uri: string;
  base64: string | null;
  width: number;
  height: number;
  exif: Record<string, unknown> | null;
  /** Browsers have no file names to tell a screenshot by. */
  mimeType?: string;
};

/** `settings`: the phone's settings are the way out. */
export type PickProblem = { problem: string; settings: boolean };
export type PickOutcome = { photo: PickedPhoto; problem?: undefined } | PickProblem | null;

/** Lets the user take or choose a photo; null when they change their mind. */
export async function pickPhoto(source: PhotoSource): Promise<PickOutcome> {
  try {
    if (source === 'camera' && !(await askForCamera())) {
      return {
        problem: 'Allow camera access for Hovi in Settings, or choose a photo instead.',
        settings: true,
      };
    }
    const photo = await openPhoto(source);
    if (!photo) return null;
    const { uri, base64 = null, width = 0, height = 0, exif = null, mimeType } = photo;
    return { photo: { uri, base64, width, height, exif, mimeType } };
  } catch {
    return source === 'camera'
      ? { problem: 'The camera isn’t available. Choose a photo instead.', settings: false }
      : { problem: 'Couldn’t open your photos. Check photo access for Hovi in Settings.', settings: true };
  }
}
