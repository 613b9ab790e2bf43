import { useCallback, useRef, useState } from 'react';
import type { View } from 'react-native';
import { settleWithin } from '@/core/settle-within';
import { captureCard } from '@/platform/capture-card';
import { useOneAtATime } from '@/ui/base/use-one-at-a-time';
import { sendCaption } from './send-picture';

/** The longest wait for the card to be drawn. */
const CARD_WAIT_MS = 1000;

/** Turns the share card into a picture once, and keeps it for as long as the screen is there. */
export function useReceiptPicture() {
  const card = useRef<View>(null);
  const [cardReady] = useState(makeSignal);
  const [uri, setUri] = useState<string | null>(null);
  const [sheetOpen, setSheetOpen] = useState(false);
  const { busy: capturing, oneAtATime } = useOneAtATime();

  async function capture(): Promise<string | null> {
    await settleWithin(cardReady.given, CARD_WAIT_MS, undefined);
    return captureCard(card);
  }

  const share = () =>
    oneAtATime(async () => {
      const picture = uri ?? (await capture());
      setUri(picture);
      if (picture) setSheetOpen(true);
      else void sendCaption();
    });

  return {
    card,
    uri,
    capturing,
    sheetOpen,
    share,
    onCardReady: cardReady.give,
    closeSheet: useCallback(() => setSheetOpen(false), []),
  };
}

function makeSignal() {
  let give = () => {};
  const given = new Promise<void>((resolve) => {
    give = resolve;
  });
  return { given, give };
}
