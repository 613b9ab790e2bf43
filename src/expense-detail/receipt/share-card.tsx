/*
 * Lays out the card that is captured as the shared picture: the receipt, shrunk and slightly
 * tilted, above a brand line. The paper is first drawn at full size and measured; its height then
 * gives the scale and offsets, and also starts the ready signal. A capture before `onReady` could
 * catch the paper before it is in place.
 */
import { type Ref, useEffect, useState } from 'react';
import { Image, View } from 'react-native';
import { colors, Row, radius, space, Text, TightText } from '@/ui';
import type { ReceiptModel } from './receipt-model';
import { MARK, RECEIPT_WIDTH, ReceiptPaper } from './receipt-paper';
import { SHARE_ADDRESS } from './share-caption';
import { shareFit } from './share-fit';

export const RECEIPT_SHARE_WIDTH = 360;
export const RECEIPT_SHARE_HEIGHT = 640;

const PAPER_WIDTH = 260;
const BRAND_HEIGHT = 40;
const GAP = space[6];
/**
 * The card has no padding of its own, so this sum is what keeps a tall receipt clear of its top
 * and bottom.
 */
const PAPER_ROOM = RECEIPT_SHARE_HEIGHT - 2 * space[6] - BRAND_HEIGHT - GAP;

type ReceiptShareCardProps = {
  model: ReceiptModel;
  currency: string;
  trip: boolean;
  /** The card stands and can be captured. */
  onReady?: () => void;
  ref?: Ref<View>;
};

/** The picture that goes out when a receipt is shared. */
export function ReceiptShareCard({ model, currency, trip, onReady, ref }: ReceiptShareCardProps) {
  // Zero until the first layout. Later changes of half a unit or less are ignored, so that
  // rounding doesn't set off further renders.
  const [height, setHeight] = useState(0);
  useReadySignal(height, onReady);
  // The scale starts at 260 / 318, about 0.82, and falls for a tall paper. A transform leaves the
  // layout box at full size, hence the wrapper with the fitted size and the offsets inside it.
  const fit = shareFit(RECEIPT_WIDTH, height, PAPER_ROOM, PAPER_WIDTH / RECEIPT_WIDTH);
  return (
    <View
      ref={ref}
      // A view that the phone flattens away can't be captured.
      collapsable={false}
      style={{
        width: RECEIPT_SHARE_WIDTH,
        height: RECEIPT_SHARE_HEIGHT,
        alignItems: 'center',
        justifyContent: 'center',
        gap: GAP,
        overflow: 'hidden',
        backgroundColor: trip ? colors.tripAccent : colors.accent,
      }}
    >
      <TightText>
        <View style={{ width: fit.width, height: fit.height }}>
          <View
            onLayout={({ nativeEvent: { layout } }) =>
              setHeight((held) => (Math.abs(layout.height - held) > 0.5 ? layout.height : held))
            }
            style={{
              position: 'absolute',
              left: fit.left,
              top: fit.top,
              transform: [{ rotate: '-2deg' }, { scale: fit.scale }],
            }}
          >
            <ReceiptPaper model={model} currency={currency} />
          </View>
        </View>
        <BrandLine ink={trip ? colors.onInk : colors.onAccent} />
      </TightText>
    </View>
  );
}

const BrandLine = ({ ink }: { ink: string }) => (
  <Row style={{ height: BRAND_HEIGHT, gap: 10 }}>
    <View
      style={{
        width: 36,
        height: 36,
        borderWidth: 2,
        borderColor: colors.card,
        borderRadius: radius.full,
        overflow: 'hidden',
      }}
    >
      <Image source={MARK} style={{ width: 32, height: 32 }} />
    </View>
    <View>
      <Text variant="bodyStrong" color={ink}>
        Split with Hovi
      </Text>
      <Text variant="caption" color={ink} style={{ opacity: 0.7 }}>
        {SHARE_ADDRESS}
      </Text>
    </View>
  </Row>
);

/** Two frames after the paper has its height: by then everything is drawn. */
function useReadySignal(height: number, onReady: (() => void) | undefined): void {
  // A new height or a new `onReady` cancels the wait and starts it over, so the signal can come
  // more than once, and a callback that changes on every render would keep putting it off.
  useEffect(() => {
    if (!height || !onReady) return;
    // `frame` is reassigned to the inner request, so the cleanup cancels whichever of the two is
    // pending.
    let frame = requestAnimationFrame(() => {
      frame = requestAnimationFrame(onReady);
    });
    return () => cancelAnimationFrame(frame);
  }, [height, onReady]);
}
