export * from './photo-camera-shared';
