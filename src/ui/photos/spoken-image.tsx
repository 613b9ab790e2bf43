import { Image, type ImageProps } from 'react-native';

type SpokenImageProps = Omit<ImageProps, 'alt' | 'aria-label' | 'accessibilityLabel'> & {
  /** What a screen reader says of the picture. */
  label: string;
};

/** A picture with something to tell. Phones take its words from `alt`, browsers from `aria-label`. */
export const SpokenImage = ({ label, ...props }: SpokenImageProps) => (
  <Image {...props} alt={label} aria-label={label} />
);
