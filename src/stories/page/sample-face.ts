import { personName } from '@/first-run/demo';
import { FACE, type FaceKey } from '@/first-run/story-kit';
import { pictureAddress } from '@/platform/picture-address';
import type { PersonFace } from '@/ui/people';

export const faceUrl = (key: FaceKey): string => pictureAddress(FACE[key]);

/** One of the sample people for the app's own parts, which know people by account. */
export const sampleFace = (key: FaceKey): PersonFace => ({
  id: key,
  name: personName(key),
  imageUrl: faceUrl(key),
  label: personName(key),
});
