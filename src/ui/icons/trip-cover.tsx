import type { StyleProp, ViewStyle } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { TRIP_COVER_ART, tripCoverKey } from './cover-art';

type TripCoverProps = {
  /** As the trip stores it. */
  cover: string | null | undefined;
  size: number;
  color: string;
  strokeWidth?: number;
  style?: StyleProp<ViewStyle>;
};

/** The line drawing of a trip's cover. Whoever shows it says the trip's name in words. */
export const TripCover = ({ cover, size, color, strokeWidth = 1.9, style }: TripCoverProps) => (
  <Svg
    width={size}
    height={size}
    viewBox="0 0 24 24"
    fill="none"
    aria-hidden
    style={[{ flexShrink: 0 }, style]}
  >
    <Path
      d={TRIP_COVER_ART[tripCoverKey(cover)].path}
      stroke={color}
      strokeWidth={strokeWidth}
      strokeLinecap="round"
      strokeLinejoin="round"
    />
  </Svg>
);
