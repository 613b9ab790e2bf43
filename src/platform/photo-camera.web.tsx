import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { PhotoCamera as CameraOfKit, type PhotoCameraProps } from './photo-camera-shared';

export * from './photo-camera-shared';

export const turnsPhotos: boolean = false;

/** A computer's camera often has neither zoom nor torch, and a page learns that from its running picture alone. */
export function PhotoCamera({ onReady, ...camera }: PhotoCameraProps) {
  const box = useRef<View>(null);
  const tellReady = useRef(onReady);
  tellReady.current = onReady;
  const [mirrored, setMirrored] = useState(false);

  useEffect(() => {
    const element = box.current as unknown as HTMLElement | null;
    const started = ({ target }: Event) => {
      const stream = (target as HTMLVideoElement).srcObject as MediaStream | null;
      const track = stream?.getVideoTracks()[0];
      const abilities: object = track?.getCapabilities?.() ?? {};
      // The kit mirrors every camera that doesn't face away, as if it showed a face.
      setMirrored((track?.getSettings().facingMode ?? 'user') === 'user');
      tellReady.current({ zoom: 'zoom' in abilities, torch: 'torch' in abilities });
    };
    // This event doesn't rise to the elements around its own.
    element?.addEventListener('loadedmetadata', started, true);
    return () => element?.removeEventListener('loadedmetadata', started, true);
  }, []);

  return (
    <View ref={box} style={[StyleSheet.absoluteFill, mirrored && { transform: [{ scaleX: -1 }] }]}>
      <CameraOfKit {...camera} onReady={() => {}} />
    </View>
  );
}
