import { type Ref, useRef } from 'react';
import { TextInput, type TextInputProps, View } from 'react-native';
import { colors, control, iconSize, MAX_FONT_SCALE, radius, space, type } from '@/ui';
import { scaledText } from '@/ui/base/scaled-text';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';
import { ROW_MIN, TICK_SIZE } from './look';

type AddRowProps = Required<
  Pick<TextInputProps, 'value' | 'onChangeText' | 'placeholder' | 'accessibilityLabel' | 'maxLength'>
> & {
  onSubmit: () => void;
  /** From `useAddRowInView`. */
  boxRef: Ref<View>;
};

/** The last row of a list card, where the next item is typed; it stays ready for the one after. */
export function AddRow({ boxRef, onSubmit, accessibilityLabel, ...field }: AddRowProps) {
  const input = useRef<TextInput>(null);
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
        aria-label={accessibilityLabel}
        onSubmitEditing={onSubmit}
        // The keyboard stays for the next item.
        blurOnSubmit={false}
        returnKeyType="done"
        placeholderTextColor={colors.textFaint}
        maxFontSizeMultiplier={MAX_FONT_SCALE}
        // The field also lies under the circle, so that a touch there begins to write.
        style={[
          scaledText(type.body, MAX_FONT_SCALE),
          {
            height: control.row - 2 * space[1],
            paddingVertical: 0,
            paddingLeft: space[4] + TICK_SIZE + space[3],
            paddingRight: space[4],
            color: colors.text,
          },
        ]}
      />
      {field.value.trim() !== '' && (
        <Press
          label="Add"
          onPress={() => {
            onSubmit();
            input.current?.focus();
          }}
          reach={space[2]}
          style={{ position: 'absolute', left: space[4], width: TICK_SIZE, height: TICK_SIZE }}
        />
      )}
    </View>
  );
}
