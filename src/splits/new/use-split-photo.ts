import { useEffect, useRef, useState } from 'react';
import { base64Bytes } from '@/core/photos/base64';
import { attachmentPhotoBase64, photoTakenDate } from '@/core/photos/encode';
import { amountText } from '@/money/money';
import {
  type LateFill,
  type PhotoFill,
  type ReceiptLine,
  type ReceiptParseItem,
  type ScanSnapshot,
  type TypedField,
  wantedOf,
} from '@/receipts';
import {
  type PhotoCardState,
  type PhotoKind,
  type PickedPhoto,
  usePhotoPicker,
  usePhotoRead,
} from '@/receipts/parts';
import { withoutCredits } from '../engine/split-lines';
import type { SplitForm } from './use-split-form';

/** The largest photo that is kept with a split. */
const MAX_BYTES = 5_242_880;

type Lines = readonly ReceiptLine[];

export type SplitPhoto = ReturnType<typeof useSplitPhoto>;

/** Takes the bill from a photo. `form` answers the form as it stands: reading takes a while. */
export function useSplitPhoto(form: () => SplitForm, closeSheet: () => void) {
  const [kind, setKind] = useState<PhotoKind>('receipt');
  const [filled, setFilled] = useState(0);
  const [viewerOpen, setViewerOpen] = useState(false);
  const typed = useRef(new Set<TypedField>());
  /** The lines as they were when the photo came, and when its lines were left for later. */
  const linesAtPhoto = useRef<Lines | null>(null);
  const linesAtWait = useRef<Lines | null>(null);
  /** Whose receipt the lines are from. */
  const linesVendor = useRef<string | null>(null);
  /** For the report of a misread receipt. */
  const scan = useRef<{
    vendor: string | null;
    snapshot: ScanSnapshot | null;
    later: Promise<LateFill> | null;
    uri: string | null;
  }>(NO_SCAN);

  const read = usePhotoRead(
    (fill, { snapshot, later }) => {
      // What the form shows is what was read, and no correction.
      const shown = snapshot && { ...snapshot, items: [...withoutCredits(snapshot.items)] };
      scan.current = { ...scan.current, vendor: fill.vendor, snapshot: shown, later };
      applyFill(fill);
    },
    undefined,
    applyLateItems,
  );

  function applyLines(read: readonly ReceiptParseItem[], { vendor }: PhotoFill): void {
    const { lines, change } = form();
    lines.closeRows();
    lines.fromRead(read);
    linesVendor.current = vendor;
    change({ scannedLines: read.length > 0 });
  }

  function applyFill(fill: PhotoFill): void {
    const now = form();
    const wanted = wantedOf(
      fill,
      { amountCents: fill.amountCents, lines: linesOf(fill) },
      {
        typed: typed.current,
        linesTouched: now.lines.items !== linesAtPhoto.current,
        linesVendor: linesVendor.current,
      },
    );
    const hasAmount = Boolean(wanted.amountCents);
    const hasDescription = Boolean(wanted.description);
    const hasLines = Boolean(wanted.lines?.length);

    if (wanted.amountCents) now.change({ total: amountText(wanted.amountCents) });
    if (wanted.lines) applyLines(wanted.lines, fill);
    if (hasLines && !now.methodChosen.current) now.change({ method: 'items' });
    if (wanted.description) now.change({ description: wanted.description });
    if (wanted.date) now.change({ spentOn: wanted.date });
    now.setFromPhoto({ total: hasAmount, description: hasDescription });
    setFilled([hasAmount, hasLines, hasDescription, wanted.date].filter(Boolean).length);
    linesAtWait.current = fill.itemsPending ? now.lines.items : null;
    if (fill.kind === 'payment') setKind('screenshot');
    if (!hasAmount && now.totalCents === 0) now.focusSoon('amount');
    else if (!hasDescription && !now.description.trim()) now.focusSoon('description');
  }

  function applyLateItems({ fill, snapshot }: LateFill): void {
    scan.current = { ...scan.current, snapshot, later: null };
    const now = form();
    if (now.fromPhoto.total && fill.amountCents && fill.amountCents !== now.totalCents) {
      now.change({ total: amountText(fill.amountCents) });
    }
    const lines = linesOf(fill);
    if (lines.length === 0 || now.lines.items !== linesAtWait.current) return;
    applyLines(lines, fill);
    setFilled((count) => count + 1);
  }

  async function keep({ uri, width, height }: PickedPhoto): Promise<void> {
    const base64 = await attachmentPhotoBase64({ uri, width, height }).catch(() => null);
    // The user may have removed the photo meanwhile, or taken another.
    if (!base64 || scan.current.uri !== uri) return;
    if (base64Bytes(base64) > MAX_BYTES) form().setError('That image is too large to keep with the split.');
    else form().change({ photo: { kind: 'new', uri, base64 } });
  }

  function attach(photo: PickedPhoto, photoKind: PhotoKind): void {
    const now = form();
    setKind(photoKind);
    setFilled(0);
    const taken = photoTakenDate(photo.exif);
    if (taken && !now.dateChosen.current) now.change({ spentOn: taken });
    now.setError('');
    typed.current = new Set();
    linesAtPhoto.current = now.lines.items;
    scan.current = { ...NO_SCAN, uri: photo.uri };
    read.read(photo);
    void keep(photo);
  }

  const { sheetClosed, pick, takeScreenshot } = usePhotoPicker({
    form: 'split',
    hasPhoto: false,
    closeSheet,
    onPhoto: attach,
    onProblem: (problem) => form().setError(problem),
  });

  function forget(): void {
    scan.current = NO_SCAN;
    read.reset();
    setFilled(0);
    setKind('receipt');
  }

  const failed = read.state.status === 'failed';
  // biome-ignore lint/correctness/useExhaustiveDependencies: only the failure itself asks for the amount
  useEffect(() => {
    if (failed && form().totalCents === 0) form().focusSoon('amount');
  }, [failed]);

  return {
    state: read.state,
    reading: read.state.status === 'reading',
    itemsPending: read.itemsPending,
    scan,
    viewerOpen,
    setViewerOpen,
    noteTyped: (field: TypedField) => void typed.current.add(field),
    cardState(shownUri: string | null): PhotoCardState {
      if (read.state.status === 'reading') return { status: 'reading', kind };
      return shownUri ? { status: 'attached', kind, uri: shownUri, filled } : { status: 'empty' };
    },
    pick,
    takeScreenshot,
    async view(): Promise<void> {
      await sheetClosed();
      setViewerOpen(true);
    },
    forget,
    /** What the photo filled in stays. */
    remove(): void {
      closeSheet();
      forget();
      form().change({ photo: null });
      form().setFromPhoto({});
    },
  };
}

const linesOf = ({ items, lines = [] }: PhotoFill) => (items.length ? withoutCredits(lines) : []);

const NO_SCAN = { vendor: null, snapshot: null, later: null, uri: null };
