import { Image } from 'expo-image';
import { useSignedPhotos } from '@/core/photos/personal-photos';
import { avatarSize, colors, PhotoLightbox, radius } from '@/ui';

/** The screenshot that proves a payment; pressed, it fills the screen. */
export function PaymentProof({ path, size = avatarSize.lg }: { path: string; size?: number }) {
  const uri = useSignedPhotos([path]).get(path);
  if (!uri) return null;
  return (
    <PhotoLightbox uri={uri} label="Open the payment screenshot">
      <Image
        source={{ uri }}
        style={{ width: size, height: size, borderRadius: radius.sm, backgroundColor: colors.sunk }}
      />
    </PhotoLightbox>
  );
}
