import { View } from 'react-native';
import { radius, space, Text } from '@/ui';

/** Words over the camera's picture, readable on whatever it sees. */
export const ScanCaption = ({ title, line }: { title: string; line: string }) => (
  <View
    accessible
    aria-live="polite"
    style={{
      alignItems: 'center',
      maxWidth: '100%',
      paddingVertical: space[2],
      paddingHorizontal: space[4],
      borderRadius: radius.md,
      backgroundColor: 'rgba(17,24,36,0.6)',
    }}
  >
    <Text variant="title3" color="#FFFFFF" accessibilityRole="header" numberOfLines={1}>
      {title}
    </Text>
    <Text variant="caption" color="rgba(255,255,255,0.8)" numberOfLines={1}>
      {line}
    </Text>
  </View>
);
