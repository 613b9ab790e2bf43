/** The phone's own reader, for when the backend can't read a photo. */
import { textRecogniser } from '@/platform/receipt-ocr';
import type { Frame, OcrLine } from '../records';
import { median } from './median';
import { withClearAmounts } from './row-text';

export const isOcrAvailable = textRecogniser !== null;

/** Its language model is still on its way. */
export const OCR_MODEL_PENDING = 'E_OCR_MODEL';

/** Has the model fetched before it is needed. */
export async function prepare(): Promise<boolean> {
  try {
    return (await textRecogniser?.prepare?.()) ?? true;
  } catch {
    return false;
  }
}

export async function recognize(uri: string): Promise<OcrLine[]> {
  if (!textRecogniser) throw new Error('Receipt scanning is not available on this platform yet.');
  const lines = await textRecogniser.recognize(uri);
  const quarters = Math.round(median(lines.map(({ angle = 0 }) => angle)) / 90) & 3;
  return lines.map(({ text, frame }) => ({
    text: withClearAmounts(text),
    ...(frame && { frame: upright(frame, quarters) }),
  }));
}

/** Where a line stands once a photo that was taken sideways is turned back. */
function upright(frame: Frame, quarters: number): Frame {
  if (quarters === 0) return frame;
  const { left, top, width, height } = frame;
  return upright({ left: top, top: 1 - left - width, width: height, height: width }, quarters - 1);
}

export const isModelPending = (error: unknown): boolean =>
  (error as { code?: unknown } | null)?.code === OCR_MODEL_PENDING;
