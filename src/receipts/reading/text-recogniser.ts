/** The phone's own reader, for when the backend can't read a photo. */
import { textRecogniser } from '@/platform/receipt-ocr';
import type { OcrLine } from '../records';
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
  return lines.map((line) => ({ ...line, text: withClearAmounts(line.text) }));
}

export const isModelPending = (error: unknown): boolean =>
  (error as { code?: unknown } | null)?.code === OCR_MODEL_PENDING;
