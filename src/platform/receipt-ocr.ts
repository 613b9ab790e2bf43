import { requireOptionalNativeModule } from 'expo';

type TextLine = {
  text: string;
  /** Fractions of the photo. */
  frame?: { left: number; top: number; width: number; height: number };
  /** In which direction it runs: degrees clockwise from the right. */
  angle?: number;
};

type TextRecogniser = {
  /** Gets its model ready; false: not yet. */
  prepare?: () => Promise<boolean>;
  recognize: (uri: string) => Promise<TextLine[]>;
};

/** The phone's own text recogniser; null in browsers and in builds without it. */
export const textRecogniser = requireOptionalNativeModule<TextRecogniser>('ReceiptOcr');
