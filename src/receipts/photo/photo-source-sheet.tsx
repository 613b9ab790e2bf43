import { useEffect, useState } from 'react';
import { Image, StyleSheet, View } from 'react-native';
import {
  Button,
  colors,
  control,
  iconSize,
  isAndroid,
  Label,
  Row,
  radius,
  Sheet,
  SheetAction,
  SheetDivider,
  space,
  Text,
} from '@/ui';
import { nameLines } from '@/ui/base/font-scale';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';
import { findLatestScreenshot, type Screenshot, screenshotAgo } from './screenshots';

const TITLE = 'Fill in from a photo';

type PhotoSourceSheetProps = {
  visible: boolean;
  onClose: () => void;
  onUseScreenshot: (screenshot: Screenshot) => void;
  onCamera: () => void;
  onLibrary: () => void;
  /** There is a photo to view or to remove. */
  hasPhoto: boolean;
  onView: () => void;
  onRemove: () => void;
  /** In place of what an expense takes from a photo. */
  blurb?: string;
};

/** Where the photo for a form comes from. */
export function PhotoSourceSheet({
  visible,
  onClose,
  onUseScreenshot,
  onCamera,
  onLibrary,
  hasPhoto,
  onView,
  onRemove,
  blurb = 'We’ll read the amount, what it was, the category and the date. You can change anything before you add it.',
}: PhotoSourceSheetProps) {
  const latest = useLatestScreenshot(visible);
  return (
    <Sheet visible={visible} onClose={onClose} label={TITLE}>
      <Row style={{ gap: space[3], marginBottom: space[2] }}>
        <Text
          variant="title2"
          accessibilityRole="header"
          // As in every sheet, a browser's dialog brings this heading itself.
          aria-hidden={!isAndroid}
          numberOfLines={nameLines()}
          style={{ flex: 1 }}
        >
          {TITLE}
        </Text>
        <Press label="Close" onPress={onClose} reach={8} style={styles.close}>
          <Icon name="close" size={iconSize.md} color={colors.text} />
        </Press>
      </Row>
      <Text color={colors.textMuted} style={{ marginBottom: space[4] }}>
        {blurb}
      </Text>
      {latest && (
        <LatestScreenshot
          screenshot={latest.screenshot}
          foundAt={latest.foundAt}
          onUse={() => onUseScreenshot(latest.screenshot)}
        />
      )}
      <View style={styles.box}>
        <SheetAction
          icon="camera-outline"
          title="Take a photo"
          subtitle="A paper receipt or bill"
          onPress={onCamera}
        />
        <SheetAction
          icon="image-outline"
          title="Choose from Photos"
          subtitle="Screenshots and saved receipts"
          onPress={onLibrary}
          last
        />
      </View>
      {hasPhoto && (
        <>
          <SheetDivider />
          <SheetAction icon="expand" title="View photo" onPress={onView} />
          <SheetAction
            icon="trash-outline"
            tint={colors.negative}
            title="Remove photo"
            onPress={onRemove}
            last
          />
        </>
      )}
    </Sheet>
  );
}

function useLatestScreenshot(visible: boolean) {
  const [latest, setLatest] = useState<{ screenshot: Screenshot; foundAt: number } | null>(null);
  useEffect(() => {
    if (!visible) return;
    let closed = false;
    void findLatestScreenshot().then((screenshot) => {
      if (!closed) setLatest(screenshot && { screenshot, foundAt: Date.now() });
    });
    return () => {
      closed = true;
    };
  }, [visible]);
  return latest;
}

type LatestScreenshotProps = { screenshot: Screenshot; foundAt: number; onUse: () => void };

function LatestScreenshot({ screenshot, foundAt, onUse }: LatestScreenshotProps) {
  return (
    <>
      <Label text="Your latest screenshot" />
      <Row style={[styles.box, { gap: space[3], paddingVertical: space[3], marginBottom: space[4] }]}>
        <Image source={{ uri: screenshot.uri }} resizeMode="cover" alt="" style={styles.screenshot} />
        <View style={{ flex: 1 }}>
          <Text variant="bodyStrong">Screenshot · {screenshotAgo(screenshot.takenAt, foundAt)}</Text>
          <Text variant="caption" color={colors.textMuted} numberOfLines={3}>
            Bank or PayID transfer, paid bill, order confirmation
          </Text>
        </View>
        <Button title="Use" pill onPress={onUse} />
      </Row>
    </>
  );
}

const styles = StyleSheet.create({
  close: {
    width: control.buttonSm,
    height: control.buttonSm,
    alignItems: 'center',
    justifyContent: 'center',
  },
  box: {
    paddingHorizontal: space[4],
    borderRadius: radius.md,
    borderWidth: 1,
    borderColor: colors.border,
  },
  screenshot: { width: 58, height: 78, borderRadius: radius.sm, backgroundColor: colors.sunk },
});
