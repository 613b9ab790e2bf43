/**
 * Tells callers in a browser to do without the account's photo.
 */
export const providerPhotoReadable: boolean = false;
