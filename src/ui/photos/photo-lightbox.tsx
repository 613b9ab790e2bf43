/*
 * Shows a photo in a fading full-screen modal that closes by a tap on the photo, the close button
 * or the system's back request. Who holds the open state depends on `visible`: left out, the
 * component keeps it itself and a press on the children opens the viewer; given, the caller holds
 * it and hears of closing through `onClose`. Each way out runs the same `close`.
 */
import { type ReactNode, useState } from 'react';
import { Modal } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useLayer } from '@/platform/layers';
import { alpha } from '../base/palette';
import { colors, control, iconSize, PAGE_PAD, radius, space } from '../base/tokens';
import { Press } from '../controls/press';
import { Icon } from '../icons/icon';
import { ZoomableImage } from './zoomable-image';

type PhotoLightboxProps = {
  uri: string;
  /** What a screen reader says of the way out. */
  closeLabel?: string;
} & (
  | {
      /** Pressing it opens the viewer. */
      children: ReactNode;
      /** What a screen reader says of the press. */
      label?: string;
      /**
       * Typed as undefined so that the two forms exclude each other: a caller who passes `visible`
       * has to use the second form.
       */
      visible?: undefined;
      onClose?: undefined;
    }
  | {
      /** The caller opens and closes the viewer. */
      visible: boolean;
      onClose?: () => void;
      children?: ReactNode;
      label?: string;
    }
);

/** A photo on the whole screen. */
export function PhotoLightbox({
  uri,
  closeLabel = 'Close',
  label = 'Open photo',
  children,
  visible,
  onClose,
}: PhotoLightboxProps) {
  const [open, setOpen] = useState(false);
  const controlled = visible !== undefined;
  // With `visible` given, this only tells the caller; the photo stays up until `visible` turns
  // false.
  const close = controlled ? () => onClose?.() : () => setOpen(false);
  useLayer(visible ?? open, close);
  return (
    <>
      {children && (
        <Press label={label} onPress={() => !controlled && setOpen(true)}>
          {children}
        </Press>
      )}
      <Modal
        aria-label="Photo"
        visible={visible ?? open}
        transparent
        statusBarTranslucent
        animationType="fade"
        onRequestClose={close}
      >
        <GestureHandlerRootView style={{ flex: 1, backgroundColor: colors.text }}>
          <ZoomableImage uri={uri} onTap={close} />
          <CloseButton label={closeLabel} onPress={close} />
        </GestureHandlerRootView>
      </Modal>
    </>
  );
}

function CloseButton({ label, onPress }: { label: string; onPress: () => void }) {
  // The modal reaches under the status bar, so the button has to add the top inset itself.
  const safe = useSafeAreaInsets();
  return (
    <Press
      label={label}
      onPress={onPress}
      reach={12}
      style={{
        // It also stands out on a white receipt.
        boxShadow: `0 0 3px ${alpha(colors.text, 0.6)}`,
        position: 'absolute',
        top: safe.top + space[2],
        right: PAGE_PAD,
        width: control.buttonSm,
        height: control.buttonSm,
        borderRadius: radius.full,
        backgroundColor: alpha(colors.card, 0.16),
        alignItems: 'center',
        justifyContent: 'center',
        outlineColor: colors.onInk,
      }}
    >
      <Icon name="close" size={iconSize.md} color={colors.onInk} />
    </Press>
  );
}
