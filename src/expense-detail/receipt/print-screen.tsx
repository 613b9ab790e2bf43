/*
 * Feeds the receipt out, then lets the user share it or move on. Scrolling and the buttons stay
 * off until `feed.ready`. A second copy, the share card, is laid out off screen; its ref and ready
 * signal go to the picture hook, whose `uri` the share sheet receives. Both copies appear only
 * once there are models.
 */
import { Stack, useIsFocused } from 'expo-router';
import { useCallback, useRef } from 'react';
import { ScrollView, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { sentence } from '@/money/text';
import { useLayer } from '@/platform/layers';
import { Button, colors, PAGE_PAD, space } from '@/ui';
import { useToastsAbove } from '@/ui/toasts';
import type { ReceiptPair } from './receipt-model';
import { ReceiptPaper } from './receipt-paper';
import { ReceiptShareCard } from './share-card';
import { ReceiptShareSheet } from './share-sheet';
import { usePaperFeed } from './use-paper-feed';
import { useReceiptPicture } from './use-receipt-picture';

type ReceiptPrintScreenProps = {
  /** Null while loading and after a failure. */
  models: ReceiptPair | null;
  currency: string;
  trip: boolean;
  /** There will be no receipt to show. */
  failed: boolean;
  /**
   * Runs at most once per mount, by whichever way out comes first.
   */
  onDone: () => void;
};

/** Prints a receipt like a till, offers to share it, and goes on. */
export function ReceiptPrintScreen({ models, currency, trip, failed, onDone }: ReceiptPrintScreenProps) {
  const safe = useSafeAreaInsets();
  const toastsAbove = useToastsAbove();
  // After a failure no paper is mounted and `onPaperLayout` doesn't fire, so `failed` is the other
  // cue the feed gets.
  const feed = usePaperFeed(failed);
  // Share is disabled without models, because the card that this hook's ref points to is mounted
  // only with them.
  const picture = useReceiptPicture();
  const done = useOnceDone(onDone);
  return (
    <View style={{ flex: 1, overflow: 'hidden', backgroundColor: colors.sunk }}>
      <Stack.Screen options={{ gestureEnabled: false, contentStyle: { backgroundColor: colors.sunk } }} />
      <ScrollView
        scrollEnabled={feed.ready}
        showsVerticalScrollIndicator={false}
        style={{ flex: 1, marginTop: safe.top + space[4] }}
        contentContainerStyle={{ alignItems: 'center', paddingTop: space[5], paddingBottom: space[6] }}
      >
        {models && (
          <Animated.View
            accessible
            aria-label={`${models.screen.heading}. ${sentence(`${models.screen.title}, ${models.screen.subtitle}`)}`}
            onLayout={feed.onPaperLayout}
            style={feed.paperStyle}
          >
            <ReceiptPaper model={models.screen} currency={currency} />
          </Animated.View>
        )}
      </ScrollView>
      <Animated.View
        onLayout={toastsAbove}
        style={[
          {
            flexDirection: 'row',
            gap: space[3],
            paddingHorizontal: PAGE_PAD,
            paddingTop: space[4],
            paddingBottom: Math.max(safe.bottom, space[4]),
            pointerEvents: feed.ready ? 'auto' : 'none',
          },
          feed.actionsStyle,
        ]}
      >
        <Button
          title="Share"
          variant="secondary"
          icon="share-outline"
          pill
          disabled={!models}
          loading={picture.capturing}
          onPress={picture.share}
          style={{ flex: 1 }}
        />
        <Button title="Done" pill onPress={done} style={{ flex: 1 }} />
      </Animated.View>
      {models && (
        <View
          aria-hidden
          importantForAccessibility="no-hide-descendants"
          style={{ position: 'absolute', top: 0, left: -1000, pointerEvents: 'none' }}
        >
          <ReceiptShareCard
            ref={picture.card}
            model={models.share}
            currency={currency}
            trip={trip}
            onReady={picture.onCardReady}
          />
        </View>
      )}
      <ReceiptShareSheet visible={picture.sheetOpen} uri={picture.uri} onClose={picture.closeSheet} />
    </View>
  );
}

/** The way on, by its button or by the way back, which never leads back from here. */
function useOnceDone(onDone: () => void): () => void {
  // A ref changes at once, where state would wait for the next render: a quick second tap already
  // finds it set and can't replace the route twice.
  const gone = useRef(false);
  // `onDone` may be a new function on each render, and this callback then changes too. The guard
  // still holds, since the ref outlives them both.
  const done = useCallback(() => {
    if (gone.current) return;
    gone.current = true;
    onDone();
  }, [onDone]);
  // Tied to focus, so that this screen claims the way back only while it is in front. The swipe is
  // turned off in the screen options, which leaves the button and this layer as the ways through
  // `done`.
  useLayer(useIsFocused(), done);
  return done;
}
