import type * as phone from './picture-address';

/** Browsers get the picture with its address from the bundler. */
export const pictureAddress: typeof phone.pictureAddress = (picture) =>
  (picture as unknown as { uri: string }).uri;
