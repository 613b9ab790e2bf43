import { attachmentPhotoBase64 } from '@/core/photos/encode';
import type { PickedImage } from '@/platform/images';
import { askForCamera, openPhoto, type PhotoSource, photoFromBefore } from '@/platform/photo-picker';
import { plainStore, remember } from '@/platform/plain-store';
import type { PhotoKind } from './photo-card';
import { exifStamp, looksLikeScreenshot, type Screenshot } from './screenshots';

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
export type PickOutcome = { photo: PickedPhoto; kind: PhotoKind; problem?: undefined } | PickProblem | null;

/** The form for which the user is taking or choosing a photo, in case the app ends meanwhile. */
const AWAITED_KEY = 'hovi:awaited-photo:v1';
export type PhotoForm = 'expense' | 'split';

/** Lets the user take or choose a photo; null when they change their mind. */
export async function pickPhoto(source: PhotoSource, form?: PhotoForm): Promise<PickOutcome> {
  try {
    if (source === 'camera' && !(await askForCamera())) {
      return {
        problem: 'Allow camera access for Hovi in Settings, or choose a photo instead.',
        settings: true,
      };
    }
    if (form) await plainStore.setItem(AWAITED_KEY, form);
    const photo = await openPhoto(source);
    const isScreenshot = photo && source === 'library' && looksLikeScreenshot(photo.uri, photo.mimeType);
    return photo && { photo: pickedPhoto(photo), kind: isScreenshot ? 'screenshot' : 'receipt' };
  } catch {
    return source === 'camera'
      ? { problem: 'The camera isn’t available. Choose a photo instead.', settings: false }
      : { problem: 'Couldn’t open your photos. Check photo access for Hovi in Settings.', settings: true };
  } finally {
    if (form) await remember(AWAITED_KEY, null);
  }
}

/** The same for a screenshot that was offered to them. */
export async function openScreenshot(shot: Screenshot): Promise<PickOutcome> {
  const { uri, width, height, takenAt } = shot;
  const base64 = await attachmentPhotoBase64(shot).catch(() => null);
  if (!base64) {
    return { problem: 'Couldn’t open that screenshot. Choose it from Photos instead.', settings: false };
  }
  const exif = { DateTimeOriginal: exifStamp(takenAt) };
  return { photo: { uri, base64, width, height, exif }, kind: 'screenshot' };
}

/** What the user took for this form just before the app was ended. */
export async function lostPhoto(form: PhotoForm): Promise<PickedPhoto | null> {
  try {
    if ((await plainStore.getItem(AWAITED_KEY)) !== form) return null;
    await plainStore.removeItem(AWAITED_KEY);
    const photo = await photoFromBefore();
    return photo && pickedPhoto(photo);
  } catch {
    return null;
  }
}

const pickedPhoto = ({
  uri,
  base64 = null,
  width = 0,
  height = 0,
  exif = null,
  mimeType,
}: PickedImage): PickedPhoto => ({ uri, base64, width, height, exif, mimeType });
