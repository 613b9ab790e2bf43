import { View } from 'react-native';
import { Button, colors, space, Text } from '@/ui';

type SetHomeMapPromptProps = { height: number; onPress: () => void; muted?: string };

/** Over the map of a house that has no place on it yet. */
export function SetHomeMapPrompt({ height, onPress, muted = colors.textMuted }: SetHomeMapPromptProps) {
  return (
    <View style={{ height, alignItems: 'center', justifyContent: 'flex-end', gap: space[2] }}>
      <Text variant="caption" color={muted}>
        Your home goes here
      </Text>
      <Button title="Set address" variant="secondary" small onPress={onPress} />
    </View>
  );
}
