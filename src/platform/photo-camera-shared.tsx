/*
 * Wraps the kit's camera view: props steer zoom and torch, and a ref lets the parent take a photo.
 * When the view reports itself ready, onReady gets both abilities as true without the camera being
 * asked.
 */
import { CameraView } from 'expo-camera';
import { type Ref, useImperativeHandle, useRef } from 'react';
import { StyleSheet } from 'react-native';

export { useCameraPermissions } from './camera-permission';

type TakenPhoto = { uri: string; width: number; height: number };
export type PhotoCameraHandle = { take: () => Promise<TakenPhoto | null> };

/** What the camera can do besides taking photos. */
export type CameraAbilities = { zoom: boolean; torch: boolean };

export type PhotoCameraProps = {
  ref: Ref<PhotoCameraHandle>;
  /** From 0, no zoom, to 1. */
  zoom: number;
  torch: boolean;
  onReady: (abilities: CameraAbilities) => void;
};

/** The back camera, filling its box and taking photos. */
export function PhotoCamera({ ref, zoom, torch, onReady }: PhotoCameraProps) {
  const camera = useRef<CameraView>(null);
  useImperativeHandle(ref, () => ({
    // Null means that no camera view is mounted: the optional chain gives undefined, which ??
    // turns into null. A capture that fails rejects instead.
    take: async () => (await camera.current?.takePictureAsync({ quality: 1 })) ?? null,
  }));
  return (
    <CameraView
      ref={camera}
      facing="back"
      zoom={zoom}
      enableTorch={torch}
      onCameraReady={() => onReady({ zoom: true, torch: true })}
      style={StyleSheet.absoluteFill}
    />
  );
}
