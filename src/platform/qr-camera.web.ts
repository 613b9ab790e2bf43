import { setZXingModuleOverrides } from 'barcode-detector';

export * from './qr-camera-shared';

// The decoder would come from a stranger's server, and not at all without a network.
setZXingModuleOverrides({ locateFile: (file: string) => `/${file}` });
