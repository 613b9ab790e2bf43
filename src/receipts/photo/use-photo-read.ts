import { useEffect, useRef, useState } from 'react';
import { laterFill, photoFill } from '../reading/photo-fill';
import { readPhoto } from '../reading/read-photo';
import type { LateFill, PhotoFailure, PhotoFill, PhotoReadResult, ScanSnapshot } from '../records';

export type PhotoReadState =
  | { status: 'idle' }
  /** `closer`: it takes a second look. */
  | { status: 'reading'; closer: boolean }
  | { status: 'done'; fill: PhotoFill }
  | { status: 'failed'; failure: PhotoFailure };

export type FillExtra = { snapshot: ScanSnapshot | null; later: Promise<LateFill> | null };

/** A read that was made elsewhere. */
type SettledRead =
  | { fill: PhotoFill; later?: Promise<LateFill> | null; failure?: undefined }
  | { failure: PhotoFailure; fill?: undefined };

type PhotoRead = {
  state: PhotoReadState;
  /** The lines of the receipt are still being read. */
  itemsPending: boolean;
  read: (photo: { uri: string; base64?: string | null }) => void;
  reset: () => void;
  /** Takes over a read; the caller applies its fill. */
  settle: (read: SettledRead) => void;
};

/** Reads one photo at a time. What an earlier photo or a closed form still waits for is dropped. */
export function usePhotoRead(
  onFill: (fill: PhotoFill, extra: FillExtra) => void,
  categories: readonly string[] | undefined,
  onLate: (late: LateFill) => void,
): PhotoRead {
  const [state, setState] = useState<PhotoReadState>({ status: 'idle' });
  const [itemsPending, setItemsPending] = useState(false);
  const generation = useRef(0);
  const latest = useRef({ onFill, categories, onLate });
  useEffect(() => {
    latest.current = { onFill, categories, onLate };
  });
  useEffect(
    () => () => {
      generation.current += 1;
    },
    [],
  );

  /** Answers whether this is still the newest step. */
  function begin(): () => boolean {
    generation.current += 1;
    const own = generation.current;
    setItemsPending(false);
    return () => generation.current === own;
  }

  function awaitItems(later: Promise<LateFill> | null | undefined, isCurrent: () => boolean): void {
    if (!later) return;
    setItemsPending(true);
    void later.then((late) => {
      if (!isCurrent()) return;
      setItemsPending(false);
      latest.current.onLate(late);
    });
  }

  return {
    state,
    itemsPending,

    async read({ uri, base64 }) {
      const isCurrent = begin();
      setState({ status: 'reading', closer: false });
      const result = await readPhoto({
        uri,
        base64,
        categories: latest.current.categories,
        onStage: () => isCurrent() && setState({ status: 'reading', closer: true }),
      }).catch((): PhotoReadResult => ({ kind: 'nothing' }));
      if (!isCurrent()) return;
      const { fill, failure } = photoFill(result);
      if (!fill) return setState({ status: 'failed', failure });
      setState({ status: 'done', fill });
      const later = laterFill(result);
      latest.current.onFill(fill, {
        snapshot: result.kind === 'receipt' ? result.read.snapshot : null,
        later,
      });
      awaitItems(later, isCurrent);
    },

    reset() {
      begin();
      setState({ status: 'idle' });
    },

    settle(read) {
      const isCurrent = begin();
      if (!read.fill) return setState({ status: 'failed', failure: read.failure });
      setState({ status: 'done', fill: read.fill });
      awaitItems(read.later, isCurrent);
    },
  };
}
