export * from './qr-camera-shared';
