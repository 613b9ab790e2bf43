/*
 * Reads picked images and makes JPEGs of them with the browser's own means. saveJpeg decodes the
 * image, draws the cropped part onto a canvas of the wanted size and encodes that. encodeJpeg goes
 * through it too, but keeps only the base64.
 */
import { base64Of } from './base64-of';
import type * as phone from './images';

export * from './images-shared';

/** Browsers have no file addresses: the picked image's address names a blob. */
export const readBase64: typeof phone.readBase64 = async (uri) => base64Of(await (await fetch(uri)).blob());

export const saveJpeg: typeof phone.saveJpeg = async (uri, { crop, resize = {}, quality }) => {
  const image = new Image();
  image.src = uri;
  await image.decode();
  const { originX, originY, width, height } = crop ?? {
    originX: 0,
    originY: 0,
    width: image.naturalWidth,
    height: image.naturalHeight,
  };
  // A side that isn't given scales by 0 and borrows the other's scale below, which keeps the
  // proportions: 4000 by 3000 with only a width of 1000 gives 0.25 and 0, so 1000 by 750.
  const scale = { x: (resize.width ?? 0) / width, y: (resize.height ?? 0) / height };
  const canvas = document.createElement('canvas');
  canvas.width = Math.round(width * (scale.x || scale.y || 1));
  canvas.height = Math.round(height * (scale.y || scale.x || 1));
  const context = canvas.getContext('2d');
  if (!context) throw new Error('This browser gives no canvas to draw on.');
  // A JPEG has no transparent ground: what was drawn on nothing would stand on black.
  context.fillStyle = '#ffffff';
  context.fillRect(0, 0, canvas.width, canvas.height);
  context.imageSmoothingQuality = 'high';
  context.drawImage(image, originX, originY, width, height, 0, 0, canvas.width, canvas.height);
  const jpeg = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/jpeg', quality));
  if (!jpeg) throw new Error('This browser could not encode the picture.');
  return { uri: URL.createObjectURL(jpeg), base64: await base64Of(jpeg) };
};

/**
 * The blob behind the address would stay in memory until the page goes, so it is released here.
 */
export const encodeJpeg: typeof phone.encodeJpeg = async (uri, options) => {
  const saved = await saveJpeg(uri, options);
  URL.revokeObjectURL(saved.uri);
  return saved.base64;
};
