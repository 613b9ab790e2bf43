/*
 * Picks what the scanner shows: a photo being read, a black page until the camera permission is
 * known, the live camera, or a page that asks for access. In the live view a press on the shutter
 * takes a photo, cuts it to the frame on screen, shrinks and saves it, and hands it to onCaptured.
 * Until that promise settles the shutter stays locked. Zoom can be changed by pinch and by
 * buttons, which share one state and one range.
 */
import { type ReactNode, useRef, useState } from 'react';
import { ActivityIndicator, Image, StyleSheet, View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import { fitWithin } from '@/platform/fit-within';
import { hapticSelect } from '@/platform/haptics';
import { READABLE_PX, saveJpeg } from '@/platform/images';
import {
  type CameraAbilities,
  PhotoCamera,
  type PhotoCameraHandle,
  useCameraPermissions,
} from '@/platform/photo-camera';
import { CameraAccess } from '@/shell/fallback/camera-access';
import { Button, colors, PAGE_PAD, radius, space, Text } from '@/ui';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';
import { canZoomIn, clampZoom, frameCrop, PINCH_GAIN, useFrame } from './scan-frame';
import { BackButton, ScanScreen } from './scan-screen';

/**
 * The zoom runs from 0 to 0.5, so five presses lead from one end to the other.
 */
const ZOOM_STEP = 0.1;
const JPEG_QUALITY = 0.85;
const READING_BLUR = 24;

type ReadingView = {
  uri: string;
  caption: string;
  sweeping: boolean;
  sheetKey: string;
  sheet: ReactNode;
  onBack: () => void;
};

type ReceiptCameraProps = {
  /** The camera takes no other photo until this is done. */
  onCaptured: (uri: string, base64: string | null) => Promise<void>;
  onPickFromLibrary: () => void;
  onClose: () => void;
  /** A photo that is being read, in place of the live picture. */
  reading?: ReadingView;
};

/** The scanner for paper receipts. */
export function ReceiptCamera({ reading, ...camera }: ReceiptCameraProps) {
  const [permission, request] = useCameraPermissions();
  // Comes before the permission checks, so that a photo being read is shown even where the camera
  // was never allowed.
  if (reading) return <Reading {...reading} />;
  if (!permission) return <View style={{ flex: 1, backgroundColor: '#000000' }} />;
  if (permission.granted) return <LiveCamera {...camera} />;
  // A request that fails is swallowed: this page simply stays, with its button for choosing a
  // photo.
  return (
    <CameraPermission {...camera} permission={permission} onRequest={() => void request().catch(() => {})} />
  );
}

/** The camera is off while the photo is read. */
function Reading({ uri, caption, sweeping, sheetKey, sheet, onBack }: ReadingView) {
  // The same photo is drawn twice: blurred over the whole background, and sharp inside the frame.
  return (
    <ScanScreen
      background={
        <Image
          source={{ uri }}
          resizeMode="cover"
          blurRadius={READING_BLUR}
          alt=""
          style={StyleSheet.absoluteFill}
        />
      }
      framed={<Image source={{ uri }} resizeMode="cover" alt="" style={StyleSheet.absoluteFill} />}
      caption={caption}
      sweeping={sweeping}
      sheetKey={sheetKey}
      sheet={sheet}
      onBack={onBack}
    />
  );
}

type LiveCameraProps = Omit<ReceiptCameraProps, 'reading'>;

function LiveCamera({ onCaptured, onPickFromLibrary, onClose }: LiveCameraProps) {
  // Holds the size of the page as well as the place of the frame in it; capture needs both.
  const frame = useFrame();
  const camera = useRef<PhotoCameraHandle>(null);
  // Null until the camera reports through onReady. The torch and zoom controls are withheld only
  // on an explicit false, so they are already passed on while this is null.
  const [abilities, setAbilities] = useState<CameraAbilities | null>(null);
  const ready = abilities !== null;
  const [torch, setTorch] = useState(false);
  const [busy, setBusy] = useState(false);
  const [zoom, setZoom] = useState(0);
  // The zoom at which the current pinch began. A ref will do, as nothing is drawn from it.
  const pinchStart = useRef(0);

  // The handlers set React state and use a ref, so they have to run on the JS thread.
  const pinch = Gesture.Pinch()
    .runOnJS(true)
    .onStart(() => {
      // The scale of a pinch counts from its start, so each update adds to this value and not to
      // the latest zoom, which would add the same spread again and again. From 0.1, twice the
      // finger distance adds log 2 / log 16 = 0.25 and gives 0.35.
      pinchStart.current = zoom;
    })
    .onUpdate(({ scale }) => setZoom(clampZoom(pinchStart.current + Math.log(scale) * PINCH_GAIN)));

  // Makes a press handler for one direction. It steps from the zoom of the current render, and
  // clampZoom stops it at both ends.
  const stepZoom = (step: number) => () => {
    hapticSelect();
    setZoom(clampZoom(zoom + step));
  };

  async function capture(): Promise<void> {
    // Drops the press while there is no camera, before it is ready, and while an earlier photo is
    // still in hand.
    if (!camera.current || !ready || busy) return;
    setBusy(true);
    try {
      const photo = await camera.current.take();
      if (!photo?.uri) return;
      // The frame is given twice because it serves as both the view and the part to cut out. Where
      // no crop can be told, null turns into undefined and the photo is kept whole.
      const crop = frameCrop(photo, frame, frame) ?? undefined;
      const whole = { uri: photo.uri, base64: null };
      // Measured by the cut piece if there is one, since that is what will be saved, and otherwise
      // by the full photo.
      const resize = fitWithin(crop ?? photo, READABLE_PX);
      // If cutting or saving fails, the photo goes on as it was taken, without base64, so the shot
      // isn't lost.
      const saved = await saveJpeg(photo.uri, { crop, resize, quality: JPEG_QUALITY }).catch(() => whole);
      await onCaptured(saved.uri, saved.base64);
    } catch {
      // The shutter is there again for another try.
    } finally {
      // Also runs after the early return for a missing photo and after an error; otherwise the
      // shutter would stay locked.
      setBusy(false);
    }
  }

  return (
    <ScanScreen
      background={
        <GestureDetector gesture={pinch}>
          <View style={StyleSheet.absoluteFill}>
            <PhotoCamera ref={camera} zoom={zoom} torch={torch} onReady={setAbilities} />
          </View>
        </GestureDetector>
      }
      caption="Fit the whole docket in the frame"
      onBack={onClose}
      onLibrary={onPickFromLibrary}
      torch={abilities?.torch === false ? undefined : { on: torch, onToggle: () => setTorch(!torch) }}
      zoom={
        abilities?.zoom === false
          ? undefined
          : {
              canOut: zoom > 0,
              canIn: canZoomIn(zoom),
              onOut: stepZoom(-ZOOM_STEP),
              onIn: stepZoom(ZOOM_STEP),
            }
      }
      sweeping={ready}
      sheetKey="camera"
      sheet={
        <View style={{ alignItems: 'center', gap: space[4] }}>
          <Text variant="title3">Snap the receipt</Text>
          <Shutter ready={ready} busy={busy} onPress={capture} />
        </View>
      }
    />
  );
}

/**
 * Dimmed only until the camera is ready. While busy it is disabled too, but keeps its full opacity
 * and shows a spinner on the disc.
 */
function Shutter({ ready, busy, onPress }: { ready: boolean; busy: boolean; onPress: () => void }) {
  return (
    <Press
      label="Take photo"
      disabled={!ready || busy}
      busy={busy}
      onPress={onPress}
      style={[styles.shutter, { opacity: ready ? 1 : 0.4 }]}
      pressedStyle={{ transform: [{ scale: 0.94 }] }}
    >
      <View style={styles.shutterDisc}>{busy && <ActivityIndicator color={colors.onInk} />}</View>
    </Press>
  );
}

type CameraPermissionProps = LiveCameraProps & {
  permission: { canAskAgain: boolean };
  onRequest: () => void;
};

/**
 * Choosing a photo and going back stay possible here, so refusing the camera doesn't end the scan.
 */
function CameraPermission({ permission, onRequest, onPickFromLibrary, onClose }: CameraPermissionProps) {
  return (
    <View style={styles.permission}>
      <Icon name="receipt-outline" size={40} color={colors.text} />
      <Text variant="title2" accessibilityRole="header">
        Snap the receipt
      </Text>
      <Text
        variant="caption"
        color={colors.textMuted}
        style={{ textAlign: 'center', marginBottom: space[3] }}
      >
        Hovi reads the items off the docket. It only uses the camera while this scanner is open.
      </Text>
      <CameraAccess
        permission={permission}
        onRequest={onRequest}
        purpose="Snap the receipt"
        instead="Choose a photo instead."
      />
      <Button
        title="Choose from photos"
        icon="image-outline"
        variant="secondary"
        onPress={onPickFromLibrary}
        style={{ alignSelf: 'stretch' }}
      />
      <BackButton onPage onPress={onClose} />
    </View>
  );
}

/**
 * Within its border of 3 the shutter has 72 - 6 = 66 left for a disc of 58, which leaves a ring of
 * 4 around it.
 */
const styles = StyleSheet.create({
  shutter: {
    width: 72,
    height: 72,
    borderRadius: radius.full,
    borderWidth: 3,
    borderColor: colors.text,
    alignItems: 'center',
    justifyContent: 'center',
  },
  shutterDisc: {
    width: 58,
    height: 58,
    borderRadius: radius.full,
    backgroundColor: colors.text,
    alignItems: 'center',
    justifyContent: 'center',
  },
  permission: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: space[3],
    padding: PAGE_PAD,
    backgroundColor: colors.bg,
  },
});
