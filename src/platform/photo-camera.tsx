export * from './photo-camera-shared';

/** A phone held flat may take the photo on its side, though the camera's picture stands upright. */
export const turnsPhotos: boolean = true;
