import { useEffect } from 'react';
import type { PhotoSource } from '@/platform/photo-picker';
import { sheetsGone } from '@/ui/sheets/sheet-tracker';
import type { PhotoKind } from './photo-card';
import {
  lostPhoto,
  openScreenshot,
  type PhotoForm,
  type PickedPhoto,
  type PickOutcome,
  pickPhoto,
} from './pick-photo';
import type { Screenshot } from './screenshots';

type PhotoPicker = {
  /** The form that gets its photo back when the app ends meanwhile; none where a lost photo stays lost. */
  form?: PhotoForm;
  /** The form opens with a photo. */
  hasPhoto: boolean;
  closeSheet: () => void;
  onPhoto: (photo: PickedPhoto, kind: PhotoKind) => void;
  onProblem: (problem: string) => void;
};

/** The ways to a photo from a form's sheet. */
export function usePhotoPicker({ form, hasPhoto, closeSheet, onPhoto, onProblem }: PhotoPicker) {
  function take(outcome: PickOutcome): void {
    if (!outcome) return;
    if (outcome.problem === undefined) onPhoto(outcome.photo, outcome.kind);
    else onProblem(outcome.problem);
  }

  /** Another sheet or the picker can only open once this one has gone. */
  function sheetClosed(): Promise<void> {
    closeSheet();
    return sheetsGone();
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: it is looked for once, when the form opens
  useEffect(() => {
    if (!form || hasPhoto) return;
    void lostPhoto(form).then((photo) => photo && onPhoto(photo, 'receipt'));
  }, []);

  return {
    sheetClosed,
    async pick(source: PhotoSource): Promise<void> {
      await sheetClosed();
      take(await pickPhoto(source, form));
    },
    async takeScreenshot(shot: Screenshot): Promise<void> {
      await sheetClosed();
      take(await openScreenshot(shot));
    },
  };
}
