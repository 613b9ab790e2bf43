import { Image, type ImageRequireSource } from 'react-native';

/** Where a picture of the app's own lies, for parts that take an address. */
export const pictureAddress = (picture: ImageRequireSource): string => Image.resolveAssetSource(picture).uri;
