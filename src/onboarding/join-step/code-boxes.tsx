import { StyleSheet, TextInput, View } from 'react-native';
import Animated, { FadeIn, interpolateColor, useAnimatedStyle } from 'react-native-reanimated';
import { FIELD_EDGE, FIELD_EDGE_STRONG, NEGATIVE } from '@/first-run/setup-chrome';
import { INK, T, useStill, WHITE } from '@/first-run/story-kit';
import { MAX_FONT_SCALE } from '@/ui';
import { duration } from '@/ui/base/motion';
import { useOnOff } from '@/ui/base/use-on-off';

type CodeBoxesProps = {
  code: string;
  /** Nothing more is expected. */
  complete: boolean;
  error: boolean;
  editable: boolean;
  onType: (text: string) => void;
  onFocused: (focused: boolean) => void;
  onSubmit: () => void;
};

/** Six boxes for the characters of a code, or eight for a longer one; an invisible field over them takes the typing. */
export function CodeBoxes({ code, complete, error, editable, onType, onFocused, onSubmit }: CodeBoxesProps) {
  const count = code.length > 6 ? 8 : 6;
  return (
    <View>
      <View
        aria-hidden
        importantForAccessibility="no-hide-descendants"
        style={{ flexDirection: 'row', gap: count > 6 ? 8 : 10 }}
      >
        {Array.from({ length: count }, (_, index) => (
          <CodeBox
            // biome-ignore lint/suspicious/noArrayIndexKey: a box is its place
            key={index}
            char={code[index]}
            active={!complete && index === code.length}
            error={error}
          />
        ))}
      </View>
      <TextInput
        value={code}
        onChangeText={onType}
        onFocus={() => onFocused(true)}
        onBlur={() => onFocused(false)}
        onSubmitEditing={onSubmit}
        editable={editable}
        aria-label="House code"
        accessibilityHint="Six characters (or eight), if scanning doesn’t work."
        autoCapitalize="characters"
        autoCorrect={false}
        spellCheck={false}
        autoComplete="off"
        importantForAutofill="no"
        returnKeyType="done"
        caretHidden
        maxFontSizeMultiplier={MAX_FONT_SCALE}
        style={styles.input}
      />
    </View>
  );
}

type CodeBoxProps = { char: string | undefined; active: boolean; error: boolean };

function CodeBox({ char, active, error }: CodeBoxProps) {
  const still = useStill();
  const edge = active ? INK : char ? FIELD_EDGE_STRONG : FIELD_EDGE;
  const wrong = useOnOff(error, duration.fast);
  const look = useAnimatedStyle(() => ({
    borderColor: interpolateColor(wrong.value, [0, 1], [edge, NEGATIVE]),
  }));
  return (
    <Animated.View style={[styles.box, { borderWidth: active ? 2 : 1 }, look]}>
      {char && (
        <Animated.View key={char} entering={still ? undefined : FadeIn.duration(duration.fast)}>
          <T size={26} line={32} weight="700" color={error ? NEGATIVE : INK}>
            {char}
          </T>
        </Animated.View>
      )}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  box: {
    flex: 1,
    height: 60,
    borderRadius: 14,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: WHITE,
  },
  input: {
    position: 'absolute',
    inset: 0,
    // Just visible, since phones give no focus to what is not.
    opacity: 0.011,
    color: 'transparent',
  },
});
