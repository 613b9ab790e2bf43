/*
 * Shows a receipt's picture in a sheet, with a row of buttons for the places it can go. The
 * platform is asked once, on mounting, which places there are, and a fixed table gives each its
 * label and icon. A press closes the sheet first and leaves the sending to afterSheets, so the
 * order of those two calls matters.
 */
import { useEffect, useState } from 'react';
import { Image, useWindowDimensions, View } from 'react-native';
import { type PictureTarget, pictureTargets } from '@/platform/picture-sharing';
import { colors, iconSize, PAGE_PAD, pressedOpacity, radius, Sheet, space, Text } from '@/ui';
import { Press } from '@/ui/controls/press';
import { Icon, type IconName } from '@/ui/icons/icon';
import { afterSheets } from '@/ui/sheets/sheet-tracker';
import { sendTo } from './send-picture';
import { RECEIPT_SHARE_HEIGHT, RECEIPT_SHARE_WIDTH } from './share-card';

/**
 * The full Record type makes a new PictureTarget without a label and icon fail to compile.
 */
const TARGETS: Record<PictureTarget, { label: string; icon: IconName }> = {
  whatsapp: { label: 'WhatsApp', icon: 'logo-whatsapp' },
  messages: { label: 'Messages', icon: 'chatbubble-ellipses-outline' },
  save: { label: 'Save image', icon: 'download-outline' },
  more: { label: 'More', icon: 'ellipsis-horizontal' },
};

type ReceiptShareSheetProps = {
  visible: boolean;
  /** The picture's address, once there is one. */
  uri: string | null;
  onClose: () => void;
};

/** A receipt's picture, and the ways to hand it on. */
export function ReceiptShareSheet({ visible, uri, onClose }: ReceiptShareSheetProps) {
  const targets = usePictureTargets();

  function press(target: PictureTarget): void {
    // Until there is a picture a press does nothing, and the sheet stays open.
    if (!uri) return;
    onClose();
    // The callback holds on to the uri of this press, so the sending doesn't depend on what the
    // props become once the sheet has closed.
    afterSheets(() => void sendTo(target, uri));
  }

  return (
    <Sheet visible={visible} onClose={onClose} title="Share receipt">
      {uri && <Preview uri={uri} />}
      <View style={{ flexDirection: 'row', alignItems: 'flex-start', gap: space[1], marginTop: space[5] }}>
        {targets.map((target) => (
          <TargetButton key={target} {...TARGETS[target]} onPress={() => press(target)} />
        ))}
      </View>
    </Sheet>
  );
}

function Preview({ uri }: { uri: string }) {
  const window = useWindowDimensions();
  const ratio = RECEIPT_SHARE_WIDTH / RECEIPT_SHARE_HEIGHT;
  // The smaller of two limits: 55% of the window's height, or the height at which the picture
  // fills the width between the page's margins. In a window of 400 by 800, with margins of 20 and
  // a ratio of 0.5, those are 440 and 720, so the picture is 440 high and 220 wide.
  const height = Math.min(window.height * 0.55, (window.width - 2 * PAGE_PAD) / ratio);
  return (
    <Image
      source={{ uri }}
      accessible
      accessibilityLabel="The receipt image"
      style={{
        width: height * ratio,
        height,
        alignSelf: 'center',
        borderRadius: radius.md,
        backgroundColor: colors.sunk,
      }}
    />
  );
}

type TargetButtonProps = { label: string; icon: IconName; onPress: () => void };

const TargetButton = ({ label, icon, onPress }: TargetButtonProps) => (
  <Press
    label={label}
    onPress={onPress}
    style={{ flex: 1, alignItems: 'center' }}
    pressedStyle={{ opacity: pressedOpacity }}
  >
    <View
      style={{
        width: 56,
        height: 56,
        alignItems: 'center',
        justifyContent: 'center',
        borderRadius: radius.full,
        backgroundColor: colors.sunk,
      }}
    >
      <Icon name={icon} size={iconSize.lg} color={colors.text} />
    </View>
    <Text
      variant="caption"
      color={colors.textMuted}
      numberOfLines={2}
      style={{ marginTop: space[2], textAlign: 'center' }}
    >
      {label}
    </Text>
  </Press>
);

/**
 * The list starts empty, so the sheet can open without buttons and gets them when the platform
 * answers.
 */
function usePictureTargets(): PictureTarget[] {
  const [targets, setTargets] = useState<PictureTarget[]>([]);
  useEffect(() => {
    // Cleared on unmounting, so that a late answer sets no state.
    let current = true;
    pictureTargets().then((found) => current && setTargets(found));
    return () => {
      current = false;
    };
  }, []);
  return targets;
}
