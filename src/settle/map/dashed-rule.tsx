import { View } from 'react-native';
import { colors, space } from '@/ui';

const THICKNESS = 1.5;

/** The perforation between the two halves of a ticket. */
export const DashedRule = () => (
  <View
    aria-hidden
    style={{ alignSelf: 'stretch', width: THICKNESS, marginVertical: space[3], overflow: 'hidden' }}
  >
    {/*
      Only a border on all sides is drawn dashed; all of it but the left edge is cut off. It takes no part in the layout:
      a phone would make the ticket as high as the page.
    */}
    <View
      style={{
        position: 'absolute',
        top: 0,
        bottom: 0,
        width: 10,
        borderWidth: THICKNESS,
        borderStyle: 'dashed',
        borderColor: colors.border,
      }}
    />
  </View>
);
