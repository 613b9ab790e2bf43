import { useCallback, useEffect, useRef, useState } from 'react';
import { Image, type LayoutChangeEvent, type View } from 'react-native';
import { settleWithin } from '@/core/settle-within';
import { captureCard } from '@/platform/capture-card';

/** The card is drawn with whatever faces have come by then. */
const FACES_WAIT_MS = 4000;
/** Pictures and letters settle a moment after the card's place is known. */
const SETTLE_MS = 400;

type Picture = {
  /** The card stands ready to be captured. */
  drawing: boolean;
  uri: string | null;
  failed: boolean;
  /** Of the card, once it has been captured. */
  height: number | null;
};

const NONE: Picture = { drawing: false, uri: null, failed: false, height: null };

/** Makes one picture of the card each time the sheet opens. */
export function useSharePicture(visible: boolean, photos: readonly string[]) {
  const card = useRef<View>(null);
  const [picture, setPicture] = useState(NONE);
  const run = useRef<{ live: boolean; captured: boolean } | null>(null);

  const faces = useRef(photos);
  useEffect(() => {
    faces.current = photos;
  });

  useEffect(() => {
    if (!visible) return;
    const own = { live: true, captured: false };
    run.current = own;
    const draw = () => own.live && setPicture({ ...NONE, drawing: true });
    if (faces.current.length === 0) draw();
    else {
      const fetched = Promise.all(faces.current.map((url) => Image.prefetch(url).catch(() => false)));
      void settleWithin(fetched, FACES_WAIT_MS, []).then(draw);
    }
    return () => {
      own.live = false;
      setPicture(NONE);
    };
  }, [visible]);

  const onCardLayout = useCallback(async ({ nativeEvent }: LayoutChangeEvent) => {
    const own = run.current;
    const height = Math.round(nativeEvent.layout.height);
    if (!own || own.captured || height <= 0) return;
    own.captured = true;
    await frame();
    await frame();
    await new Promise((resolve) => setTimeout(resolve, SETTLE_MS));
    if (!own.live) return;
    const uri = await captureCard(card);
    if (own.live) setPicture({ drawing: false, uri, failed: !uri, height });
  }, []);

  return { ...picture, card, onCardLayout };
}

const frame = () => new Promise((resolve) => requestAnimationFrame(resolve));
