import { Image } from 'expo-image';
import { useSignedPhotos } from '@/core/photos/personal-photos';
import { avatarSize, colors, PhotoLightbox, radius } from '@/ui';

type PaymentProofProps = {
  path: string;
  /** Only shows that there is one, within something that can be pressed itself. */
  small?: boolean;
};

/** The screenshot that proves a payment; pressed, it fills the screen. */
export function PaymentProof({ path, small = false }: PaymentProofProps) {
  const uri = useSignedPhotos([path]).get(path);
  if (!uri) return null;
  const size = small ? avatarSize.xs : avatarSize.lg;
  const picture = (
    <Image
      source={{ uri }}
      style={{ width: size, height: size, borderRadius: radius.sm, backgroundColor: colors.sunk }}
    />
  );
  if (small) return picture;
  return (
    <PhotoLightbox uri={uri} label="Open the payment screenshot">
      {picture}
    </PhotoLightbox>
  );
}
