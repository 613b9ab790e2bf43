import { useState } from 'react';
import { View } from 'react-native';
import { colors, Text } from '@/ui';
import { Press } from '@/ui/controls/press';

const LINES = 6;

/** The note, cut to a few lines until the reader wants it all. */
export function NoteText({ text }: { text: string }) {
  const [expanded, setExpanded] = useState(false);
  const [cutHeight, setCutHeight] = useState(0);
  const [fullHeight, setFullHeight] = useState(0);
  if (expanded) return <Text>{text}</Text>;
  return (
    <View>
      <Text numberOfLines={LINES} onLayout={(event) => setCutHeight(event.nativeEvent.layout.height)}>
        {text}
      </Text>
      {/* A copy in full, out of sight: only its height tells whether something was cut off. */}
      <View
        aria-hidden
        style={{ position: 'absolute', left: 0, right: 0, opacity: 0, pointerEvents: 'none' }}
      >
        <Text onLayout={(event) => setFullHeight(event.nativeEvent.layout.height)}>{text}</Text>
      </View>
      {fullHeight > cutHeight + 1 && (
        <Press label="more" onPress={() => setExpanded(true)} reach={12} style={{ alignSelf: 'flex-start' }}>
          <Text variant="bodyStrong" color={colors.accentInk}>
            more
          </Text>
        </Press>
      )}
    </View>
  );
}
