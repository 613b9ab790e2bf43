import { Image, StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { SHARE_CAPTION } from '@/expense-detail';
import { copyText } from '@/platform/clipboard';
import { SAVED_TO, savePicture, sharePicture } from '@/platform/picture-sharing';
import { sharesImages, shareText } from '@/platform/share';
import { Button, colors, Row, radius, Sheet, SheetHeader, space, Text } from '@/ui';
import { afterSheets } from '@/ui/sheets/sheet-tracker';
import { SkeletonLine } from '@/ui/skeletons';
import { showToast } from '@/ui/toasts';
import { SHARE_CARD_WIDTH, ShareCard } from './share-card';
import { type SettleShareModel, shareCopyText, sharePhotos } from './share-model';
import { useSharePicture } from './use-share-picture';

type SettleShareSheetProps = { visible: boolean; onClose: () => void; model: SettleShareModel };

/** A settle-up as a picture, or as text, to hand to the others. */
export function SettleShareSheet({ visible, onClose, model }: SettleShareSheetProps) {
  const picture = useSharePicture(visible, sharePhotos(model));
  const { uri, failed } = picture;
  const size = usePreviewSize(picture.height);

  /** Leads out of the app, which must wait for the sheet to go. */
  const leave = (step: () => Promise<void>) => {
    onClose();
    afterSheets(() => void step());
  };

  return (
    <>
      {picture.drawing && (
        <View aria-hidden importantForAccessibility="no-hide-descendants" style={styles.offScreen}>
          <ShareCard ref={picture.card} model={model} onLayout={picture.onCardLayout} />
        </View>
      )}
      <Sheet visible={visible} onClose={onClose} label="Share with the group">
        <SheetHeader title="Share with the group" onClose={onClose} flow={{}} />
        <View style={{ alignItems: 'center' }}>
          {uri ? (
            <Image
              source={{ uri }}
              accessible
              accessibilityLabel="The picture everyone gets: who pays whom"
              style={[size, styles.picture]}
            />
          ) : failed ? (
            <View style={[size, styles.failed]}>
              <Text variant="caption" color={colors.textMuted} style={{ textAlign: 'center' }}>
                The picture couldn’t be made on this phone. Copy as text still works.
              </Text>
            </View>
          ) : (
            <SkeletonLine width={size.width} height={size.height} style={{ borderRadius: radius.sm }} />
          )}
        </View>
        <Text variant="caption" color={colors.textMuted} style={styles.caption}>
          Everyone gets the same picture
        </Text>
        <Button
          title="Share image"
          icon="share-outline"
          disabled={!uri}
          loading={!uri && !failed}
          onPress={() => uri && leave(() => shareImage(uri))}
          style={styles.round}
        />
        <Row style={{ gap: space[2], marginTop: space[2] }}>
          <Button
            title="Save image"
            icon="download-outline"
            variant="secondary"
            disabled={!uri}
            onPress={() => uri && leave(() => saveImage(uri))}
            style={styles.half}
          />
          <Button
            title="Copy as text"
            icon="copy-outline"
            variant="secondary"
            onPress={() => leave(() => copyAsText(shareCopyText(model)))}
            style={styles.half}
          />
        </Row>
      </Sheet>
    </>
  );
}

async function shareImage(uri: string): Promise<void> {
  // Where pictures can't be handed on, having the file is the way to send it.
  if (!sharesImages()) return saveImage(uri);
  if (await sharePicture(uri, SHARE_CAPTION)) return;
  try {
    if ((await shareText(SHARE_CAPTION)) === 'copied') showToast('Copied');
  } catch {
    showToast('Couldn’t open the share sheet');
  }
}

async function saveImage(uri: string): Promise<void> {
  if (await savePicture(uri, 'hovi-settle-up.png')) showToast(`Saved to ${SAVED_TO}`);
  else await shareImage(uri);
}

async function copyAsText(text: string): Promise<void> {
  try {
    await copyText(text);
    showToast('Copied');
  } catch {
    showToast('Couldn’t copy');
  }
}

/** What the sheet's header, caption and buttons take. */
const CHROME = 300;

/** As much of the card as the sheet has room for, at half its size at most. */
function usePreviewSize(cardHeight: number | null): { width: number; height: number } {
  const window = useWindowDimensions();
  const { top } = useSafeAreaInsets();
  const room = Math.max(160, (window.height - top) * 0.88 - CHROME);
  const height = cardHeight ?? 940;
  const scale = Math.min(0.5, room / height);
  return { width: Math.round(SHARE_CARD_WIDTH * scale), height: Math.round(height * scale) };
}

const styles = StyleSheet.create({
  offScreen: { position: 'absolute', top: 0, left: -1000, pointerEvents: 'none' },
  picture: {
    borderWidth: 1,
    borderRadius: radius.sm,
    borderColor: colors.border,
    backgroundColor: colors.bg,
  },
  failed: {
    alignItems: 'center',
    justifyContent: 'center',
    padding: space[3],
    borderRadius: radius.sm,
    backgroundColor: colors.sunk,
  },
  caption: { marginVertical: space[3], textAlign: 'center' },
  round: { borderRadius: radius.full },
  half: {
    flex: 1,
    paddingHorizontal: space[2],
    borderRadius: radius.full,
    borderColor: colors.sunk,
    backgroundColor: colors.sunk,
  },
});
