import { Modal } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useLayer } from '@/platform/layers';
import { colors, control, iconSize, PAGE_PAD, radius, space } from '@/ui';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';
import { ZoomableImage } from '@/ui/photos/zoomable-image';

type PhotoViewerProps = {
  visible: boolean;
  uri: string | null;
  onClose: () => void;
};

/** A photo over the whole screen. */
export function PhotoViewer({ visible, uri, onClose }: PhotoViewerProps) {
  const safe = useSafeAreaInsets();
  useLayer(visible, onClose);
  return (
    <Modal
      aria-label="Receipt photo"
      visible={visible}
      transparent
      statusBarTranslucent
      animationType="fade"
      onRequestClose={onClose}
    >
      <GestureHandlerRootView style={{ flex: 1, backgroundColor: colors.text }}>
        {uri && <ZoomableImage uri={uri} label="Receipt photo" />}
        <Press
          label="Close receipt photo"
          onPress={onClose}
          reach={10}
          style={{
            position: 'absolute',
            top: safe.top + space[2],
            right: PAGE_PAD,
            width: control.buttonSm,
            height: control.buttonSm,
            borderRadius: radius.full,
            backgroundColor: colors.onInkMuted,
            alignItems: 'center',
            justifyContent: 'center',
            outlineColor: colors.onInk,
          }}
        >
          <Icon name="close" size={iconSize.md} color={colors.text} />
        </Press>
      </GestureHandlerRootView>
    </Modal>
  );
}
