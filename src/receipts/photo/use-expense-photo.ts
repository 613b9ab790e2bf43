import { type RefObject, useEffect, useRef, useState } from 'react';
import { photoTakenDate, pickedImageBase64 } from '@/core/photos/encode';
import { amountText } from '@/money/money';
import type { SplitMethod } from '@/money/split-words';
import { sha256 } from '@/platform/random';
import { askedCategory, categoryKeysToAsk, guessCategory } from '../category/guess-category';
import { houseStart, itemsLanded } from '../lines/by-item';
import type { ReceiptLinesState } from '../lines/use-receipt-lines';
import type { LateFill, PhotoFill, ReceiptParseItem, ScanSnapshot } from '../records';
import type { ScanHandoff } from '../scan/handoff';
import type { PhotoKind } from './photo-card';
import type { PickedPhoto } from './pick-photo';
import { usePhotoPicker } from './use-photo-picker';
import { type FillExtra, usePhotoRead } from './use-photo-read';
import { type TypedField, wantedOf } from './wanted-fill';

/** Which fields show what a photo filled in. */
export type PhotoMarks = { amount?: boolean; description?: boolean };

type Focusable = RefObject<{ focus: () => void } | null>;

/** The form that the photo fills. */
type ExpensePhotoForm = {
  /** An expense that is being changed, with an address for its stored photo. */
  editing: { photoUrl: string | null } | null;
  handoff: ScanHandoff | null;
  /** An expense that is tried again, with its photo. */
  refused?: { photo: ScanHandoff['photo'] | null } | null;
  isTrip: boolean;
  lines: Pick<ReceiptLinesState, 'items' | 'closeRows' | 'fromRead'>;
  amount: string;
  setAmount: (amount: string) => void;
  totalCents: number;
  description: string;
  setDescription: (description: string) => void;
  fromPhoto: PhotoMarks;
  setFromPhoto: (marks: PhotoMarks) => void;
  setVendor: (vendor: string) => void;
  expenseDate: string;
  setExpenseDate: (date: string) => void;
  setPaidTime: (time: string | null) => void;
  /** The user has set the day by hand. */
  dateEdited: RefObject<boolean>;
  setCategory: (category: string) => void;
  setCategoryByHand: (byHand: boolean) => void;
  setPhotoCategory: (category: string | null) => void;
  setScannedLines: (scanned: boolean) => void;
  setCashOutCents: (cents: number | null) => void;
  /** The user has chosen how to split. */
  methodChosen: RefObject<boolean>;
  setMethod: (method: SplitMethod) => void;
  amountRef: Focusable;
  descriptionRef: Focusable;
  setFormError: (error: string) => void;
  setSheet: (sheet: null) => void;
};

/** The photo of an expense, and what reading it puts into the form. What the user typed meanwhile stays. */
export function useExpensePhoto(form: ExpensePhotoForm) {
  const { editing, handoff, lines } = form;
  const first = handoff?.photo ?? form.refused?.photo;
  const groupType = form.isTrip ? 'trip' : 'house';
  const [photoUri, setPhotoUri] = useState(editing ? editing.photoUrl : (first?.uri ?? null));
  const [photoBase64, setPhotoBase64] = useState(first?.base64 ?? null);
  const [photoKind, setPhotoKind] = useState<PhotoKind>('receipt');
  const [filledCount, setFilledCount] = useState(0);
  const [viewerOpen, setViewerOpen] = useState(false);

  const readEdits = useRef<Set<TypedField>>(new Set());
  const scanSnapshot = useRef<ScanSnapshot | null>(handoff?.snapshot ?? null);
  const scanLater = useRef<Promise<LateFill> | null>(handoff?.later ?? null);
  /** The lines as they were when the photo came, and when a fill left its lines for later. */
  const linesAtAttach = useRef<ReceiptLinesState['items'] | null>(null);
  const linesAtFill = useRef<ReceiptLinesState['items'] | null>(null);
  /** Whose receipt the lines are from. */
  const linesVendor = useRef<string | null>(null);

  const photoRead = usePhotoRead(applyFill, categoryKeysToAsk(groupType), applyLateItems);

  function applyLines(read: readonly ReceiptParseItem[], { vendor, cashOutCents }: PhotoFill): void {
    lines.closeRows();
    lines.fromRead(read);
    linesVendor.current = vendor;
    form.setScannedLines(read.length > 0);
    form.setCashOutCents(cashOutCents ?? null);
  }

  function applyFill(fill: PhotoFill, extra?: FillExtra): void {
    if (extra) {
      scanSnapshot.current = extra.later ? null : extra.snapshot;
      scanLater.current = extra.later;
    }
    const { vendor, moment } = fill;
    const wanted = wantedOf(fill, houseStart(fill), {
      typed: readEdits.current,
      linesTouched: linesAtAttach.current !== null && linesAtAttach.current !== lines.items,
      linesVendor: linesVendor.current,
    });
    const hasAmount = wanted.amountCents !== null;
    const hasDescription = Boolean(wanted.description);
    const hasLines = Boolean(wanted.lines?.length);
    const category = categoryOf(fill, groupType);
    const hasCategory = category !== null && !readEdits.current.has('category');

    if (wanted.amountCents !== null) form.setAmount(amountText(wanted.amountCents));
    if (wanted.lines) applyLines(wanted.lines, fill);
    if (hasLines && !form.methodChosen.current) form.setMethod('items');
    if (wanted.description) form.setDescription(wanted.description);
    if (vendor) form.setVendor(vendor);
    if (wanted.date) {
      form.setExpenseDate(wanted.date);
      form.setPaidTime(moment.time);
    }
    form.setPhotoCategory(category);
    if (hasCategory) {
      form.setCategory(category);
      form.setCategoryByHand(false);
    }
    form.setFromPhoto({ amount: hasAmount, description: hasDescription });
    const filled = [hasAmount, hasLines, hasDescription, vendor, wanted.date, hasCategory];
    setFilledCount(filled.filter(Boolean).length);
    linesAtFill.current = fill.itemsPending ? lines.items : null;
    if (fill.kind === 'payment') setPhotoKind('screenshot');

    if (!hasAmount && !form.amount.trim()) focusSoon(form.amountRef);
    else if (!hasDescription && !form.description.trim()) focusSoon(form.descriptionRef);
  }

  function applyLateItems({ fill, snapshot }: LateFill): void {
    scanSnapshot.current = snapshot;
    const landed = itemsLanded(fill, {
      amountEdited: !form.fromPhoto.amount,
      linesEdited: linesAtFill.current !== lines.items,
      amountCents: form.totalCents > 0 ? form.totalCents : null,
    });
    linesAtFill.current = null;
    if (landed.amountCents !== null) form.setAmount(amountText(landed.amountCents));
    if (!landed.lines) return;
    applyLines(landed.lines, fill);
    setFilledCount((count) => count + 1);
  }

  function attachPhoto(photo: PickedPhoto, kind: PhotoKind): void {
    setPhotoUri(photo.uri);
    setPhotoBase64(photo.base64);
    setPhotoKind(kind);
    form.setFormError('');
    // A new photo for a stored expense changes nothing but the photo.
    if (editing) return;

    setFilledCount(0);
    const taken = photoTakenDate(photo.exif);
    if (taken && !form.dateEdited.current && taken !== form.expenseDate) {
      form.setExpenseDate(taken);
      form.setPaidTime(null);
    }
    readEdits.current = new Set();
    linesAtAttach.current = lines.items;
    scanSnapshot.current = null;
    scanLater.current = null;
    photoRead.read(photo);
  }

  const picker = usePhotoPicker({
    form: editing ? undefined : 'expense',
    hasPhoto: handoff !== null,
    closeSheet: () => form.setSheet(null),
    onPhoto: attachPhoto,
    onProblem: form.setFormError,
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: the scanner's photo is taken over once
  useEffect(() => {
    if (!handoff) return;
    const { fill, failure, later } = handoff;
    if (fill) {
      photoRead.settle({ fill, later });
      applyFill(fill);
    } else photoRead.settle({ failure: failure ?? 'unreadable' });
  }, []);

  const failedRead = photoRead.state.status === 'failed';
  // biome-ignore lint/correctness/useExhaustiveDependencies: only the failure itself asks for the amount
  useEffect(() => {
    if (failedRead && !form.amount.trim()) focusSoon(form.amountRef);
  }, [failedRead]);

  return {
    photoUri,
    photoBase64,
    photoKind,
    filledCount,
    viewerOpen,
    setViewerOpen,
    /** What the user has changed since the photo came; the form adds to it. */
    readEdits,
    scanSnapshot,
    scanLater,
    photoRead,
    itemsPending: photoRead.itemsPending,
    failedRead,

    /** Tells the same photo again; null without one. */
    async photoFingerprint(): Promise<string | null> {
      if (!photoUri) return null;
      try {
        return await sha256(await pickedImageBase64({ uri: photoUri, base64: photoBase64 }));
      } catch {
        return null;
      }
    },

    pickPhoto: (fromCamera: boolean) => picker.pick(fromCamera ? 'camera' : 'library'),
    fillFromScreenshot: picker.takeScreenshot,

    /** What the photo filled in stays. */
    removePhoto(): void {
      form.setSheet(null);
      photoRead.reset();
      scanSnapshot.current = null;
      scanLater.current = null;
      setPhotoUri(null);
      setPhotoBase64(null);
      form.setFromPhoto({});
      setFilledCount(0);
    },

    closeViewer: () => setViewerOpen(false),
  };
}

function categoryOf(
  { vendor, description, items, category, atTable }: PhotoFill,
  groupType: string,
): string | null {
  const text = [vendor, description].filter(Boolean).join(' · ');
  return (
    guessCategory({ merchant: vendor, items, text, atTable }, groupType) ?? askedCategory(category, groupType)
  );
}

const focusSoon = (field: Focusable) => void requestAnimationFrame(() => field.current?.focus());
