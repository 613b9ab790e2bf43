/** Where the frame of the receipt scanner stands, and what of a photo it holds. */

import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { Crop } from '@/platform/images';
import { usePageSize } from '@/platform/page-size';
import { turnsPhotos } from '@/platform/photo-camera';
import { space } from '@/ui';

/** The window and the frame in it. */
export type ScanFrame = { width: number; height: number; x: number; y: number; w: number; h: number };

type Size = { width: number; height: number };

export const BACK_BUTTON = 48;
export const ROUND_BUTTON = 56;
export const CAPTION_HEIGHT = 22;

/** A till's paper: narrow and long. */
const ASPECT = 0.64;
const WINDOW_SHARE = 0.68;
const MAX_WIDTH = 320;
const MIN_BAND = 160;
const SHEET_ROOM = 220;

const ROOM_ABOVE = space[3] + BACK_BUTTON + space[4];
const ROOM_BELOW = SHEET_ROOM + ROUND_BUTTON + 2 * space[4] + CAPTION_HEIGHT + space[3];

/** People rarely fill the frame exactly. */
const FRAME_CROP_MARGIN = 0.04;

export function frameIn({ width, height }: Size, safe: { top: number; bottom: number }): ScanFrame {
  const top = safe.top + ROOM_ABOVE;
  const band = Math.max(MIN_BAND, height - safe.bottom - ROOM_BELOW - top);
  const w = Math.min(WINDOW_SHARE * width, MAX_WIDTH, ASPECT * band);
  const h = w / ASPECT;
  return { width, height, x: (width - w) / 2, y: top + (band - h) / 2, w, h };
}

export function useFrame(): ScanFrame {
  return frameIn(usePageSize(), useSafeAreaInsets());
}

/**
 * The part of a photo that stood in the frame, in pixels; null when there is none, or when it can't be told. The
 * preview fills the window, and what is too much of it hangs over evenly on both sides.
 */
export function frameCrop(
  photo: Size,
  view: Size,
  { x, y, w, h }: Pick<ScanFrame, 'x' | 'y' | 'w' | 'h'>,
  margin = FRAME_CROP_MARGIN,
): Crop | null {
  if (Math.min(photo.width, photo.height, view.width, view.height) <= 0) return null;
  if (turnsPhotos && photo.width > photo.height !== view.width > view.height) return null;
  const scale = Math.max(view.width / photo.width, view.height / photo.height);
  const side = (start: number, length: number, viewSide: number, photoSide: number) => {
    const offset = (viewSide - photoSide * scale) / 2;
    const from = Math.max(0, Math.floor((start - length * margin - offset) / scale));
    const to = Math.min(photoSide, Math.ceil((start + length * (1 + margin) - offset) / scale));
    return { from, size: to - from };
  };
  const across = side(x, w, view.width, photo.width);
  const down = side(y, h, view.height, photo.height);
  if (across.size < 1 || down.size < 1) return null;
  return { originX: across.from, originY: down.from, width: across.size, height: down.size };
}

const MAX_ZOOM = 0.5;

export const clampZoom = (zoom: number): number =>
  Math.round(Math.min(MAX_ZOOM, Math.max(0, zoom)) * 1000) / 1000;

/** Spreading two fingers to four times their distance zooms in all the way. */
export const PINCH_GAIN = 1 / Math.log(16);

export const canZoomIn = (zoom: number): boolean => zoom < MAX_ZOOM;
