import { type Ref, useRef, useState } from 'react';
import { TextInput, type TextInputProps, View } from 'react-native';
import { colors, control, iconSize, MAX_FONT_SCALE, radius, space, type as textStyles } from '@/ui';
import { scaledText } from '@/ui/base/scaled-text';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';
import { ROW_MIN, TICK_SIZE } from './look';
import { tellNotAdded } from './not-added-row';

type AddRowProps = Required<Pick<TextInputProps, 'placeholder' | 'accessibilityLabel' | 'maxLength'>> & {
  /** Throws when what was typed could not be saved; the list then shows that. */
  onAdd: (text: string) => Promise<void>;
  /** From `useAddRowInView`. */
  boxRef: Ref<View>;
};

/**
 * The last row of a list card, where the next item is typed; it stays ready for the one after. It holds the text itself,
 * so that a long list is not drawn again with every letter.
 */
export function AddRow({ boxRef, onAdd, accessibilityLabel, ...field }: AddRowProps) {
  const input = useRef<TextInput>(null);
  const [text, setText] = useState('');

  function submit(): void {
    setText('');
    void onAdd(text).catch(tellNotAdded);
  }

  return (
    <View
      ref={boxRef}
      collapsable={false}
      style={{
        minHeight: ROW_MIN,
        paddingVertical: space[1],
        justifyContent: 'center',
        // The rows above glide out from behind it.
        backgroundColor: colors.card,
      }}
    >
      <View
        style={{
          position: 'absolute',
          left: space[4],
          width: TICK_SIZE,
          height: TICK_SIZE,
          borderRadius: radius.full,
          borderWidth: 1.5,
          borderColor: colors.border,
          alignItems: 'center',
          justifyContent: 'center',
          pointerEvents: 'none',
        }}
      >
        <Icon name="add" size={iconSize.sm} color={colors.textFaint} />
      </View>
      <TextInput
        ref={input}
        {...field}
        value={text}
        onChangeText={setText}
        aria-label={accessibilityLabel}
        onSubmitEditing={submit}
        // The keyboard stays for the next item.
        blurOnSubmit={false}
        returnKeyType="done"
        placeholderTextColor={colors.textFaint}
        maxFontSizeMultiplier={MAX_FONT_SCALE}
        // The field also lies under the circle, so that a touch there begins to write.
        style={[
          scaledText(textStyles.body, MAX_FONT_SCALE),
          {
            height: control.row - 2 * space[1],
            paddingVertical: 0,
            paddingLeft: space[4] + TICK_SIZE + space[3],
            paddingRight: space[4],
            color: colors.text,
          },
        ]}
      />
      {text.trim() !== '' && (
        <Press
          label="Add"
          onPress={() => {
            submit();
            input.current?.focus();
          }}
          reach={space[2]}
          style={{ position: 'absolute', left: space[4], width: TICK_SIZE, height: TICK_SIZE }}
        />
      )}
    </View>
  );
}
