/*
 * Wraps the platform's text input with a label, an error text, and icons, a prefix or an end
 * button laid over the field. Those extras are positioned absolutely, so the input's padding has
 * to keep the typed text clear of them. The component holds its own ref and its focus, reveal and
 * prefix width states, while the value stays with the caller.
 */
import { type Ref, useId, useImperativeHandle, useRef, useState } from 'react';
import { type StyleProp, TextInput, type TextInputProps, View, type ViewStyle } from 'react-native';
import { MAX_FONT_SCALE } from '../base/font-scale';
import { scaledText } from '../base/scaled-text';
import { colors, control, iconSize, isAndroid, radius, space, type } from '../base/tokens';
import { Icon, type IconName } from '../icons/icon';
import { ErrorText } from '../text/error-text';
import { Text } from '../text/text';
import { Press } from './press';

/** A field says what it is for: by its label, by a spoken one, or at least by its placeholder. */
type FieldName = { label: string } | { accessibilityLabel: string } | { placeholder: string };

/**
 * The union makes the compiler refuse a field that has none of the three names.
 */
type InputProps = TextInputProps &
  FieldName & {
    /**
     * Also the spoken name, unless `accessibilityLabel` is given; the drawn label is hidden from
     * screen readers so that it isn't read twice.
     */
    label?: string;
    /**
     * Shown beneath the field, and used as the spoken hint where the caller gives none.
     */
    error?: string;
    /** An icon inside the field, before the text. */
    leading?: IconName;
    /** Fixed text inside the field, before the text. */
    prefix?: string;
    /** Offers a clear button; the caller empties the value. */
    onClear?: () => void;
    containerStyle?: StyleProp<ViewStyle>;
    ref?: Ref<TextInput>;
  };

/** The app's text field. */
export function Input({
  label,
  error,
  leading,
  prefix,
  onClear,
  secureTextEntry = false,
  onFocus,
  onBlur,
  containerStyle,
  style,
  accessibilityLabel,
  accessibilityHint,
  ref,
  ...props
}: InputProps) {
  // The clear button needs the field whether or not the caller passes a ref, so the component
  // keeps its own and hands the same input on.
  const field = useRef<TextInput>(null);
  useImperativeHandle(ref, () => field.current as TextInput);
  const [focused, setFocused] = useState(false);
  const [revealed, setRevealed] = useState(false);
  // Stays 0 until the prefix has been laid out; until then the estimate from `startPad` sets the
  // padding.
  const [prefixWidth, setPrefixWidth] = useState(0);
  const errorId = useId();
  // Goes by the `value` prop, so an empty field, or one whose caller passes no `value`, shows no
  // clear button. A password field shows the eye in its place.
  const clearable = onClear !== undefined && Boolean(props.value);

  // The order of the input's props matters. Those before the spread are defaults that a caller can
  // override; the secure entry, focus handlers and style after it must hold, as reveal and the
  // focus border depend on them.
  return (
    <View style={[{ marginBottom: space[3] }, containerStyle]}>
      {label && (
        <View aria-hidden style={{ marginBottom: space[2] }}>
          <Text variant="micro" color={colors.textMuted}>
            {label}
          </Text>
        </View>
      )}
      <View style={{ justifyContent: 'center' }}>
        <TextInput
          ref={field}
          // Browsers would take the focus away also where the form refuses what was typed.
          blurOnSubmit={isAndroid || !props.onSubmitEditing ? undefined : false}
          placeholderTextColor={colors.textFaint}
          cursorColor={colors.text}
          selectionColor={colors.accent}
          maxFontSizeMultiplier={MAX_FONT_SCALE}
          aria-label={accessibilityLabel ?? label ?? props.placeholder}
          accessibilityHint={accessibilityHint ?? error}
          {...(!isAndroid && error && { 'aria-invalid': true, 'aria-describedby': errorId })}
          {...props}
          secureTextEntry={secureTextEntry && !revealed}
          onFocus={(event) => {
            // The caller's handler was taken out of `props`, so it has to be called here or it
            // would be lost.
            setFocused(true);
            onFocus?.(event);
          }}
          onBlur={(event) => {
            setFocused(false);
            onBlur?.(event);
          }}
          style={scaledText(
            [
              type.body,
              {
                color: colors.text,
                backgroundColor: colors.sunk,
                borderRadius: radius.md,
                borderWidth: 1,
                borderColor: focused ? FOCUS_COLOR : 'transparent',
                // A large font setting makes the prefix wider than its letters suggest.
                paddingLeft: Math.max(startPad(leading, prefix), prefix ? space[4] + prefixWidth : 0),
                paddingRight: onClear || secureTextEntry ? control.input : space[4],
              },
              props.multiline
                ? { paddingVertical: space[3], textAlignVertical: 'top' }
                : { height: control.input, paddingVertical: 0 },
              style,
            ],
            MAX_FONT_SCALE,
          )}
        />
        {leading && (
          <View style={[inside, { left: space[4], pointerEvents: 'none' }]}>
            <Icon name={leading} size={iconSize.md} color={colors.textFaint} />
          </View>
        )}
        {prefix && (
          <View
            aria-hidden
            onLayout={(event) => setPrefixWidth(event.nativeEvent.layout.width)}
            style={[inside, { left: space[4], pointerEvents: 'none' }]}
          >
            <Text color={colors.textMuted}>{prefix}</Text>
          </View>
        )}
        {clearable && !secureTextEntry && (
          <EndButton
            icon="close-circle"
            label="Clear"
            onPress={() => {
              // Pressing the button can take the focus from the field, so it is given back and
              // typing can go on.
              onClear();
              field.current?.focus();
            }}
          />
        )}
        {secureTextEntry && (
          <EndButton
            icon={revealed ? 'eye-off-outline' : 'eye-outline'}
            label={revealed ? 'Hide password' : 'Show password'}
            onPress={() => setRevealed(!revealed)}
          />
        )}
      </View>
      {error && (
        <ErrorText nativeID={errorId} style={{ marginTop: space[2] }}>
          {error}
        </ErrorText>
      )}
    </View>
  );
}

// A browser shows no cursor handle, so there the border alone must be seen by those who go by keyboard.
const FOCUS_COLOR = isAndroid ? colors.borderStrong : colors.textFaint;

/**
 * Spans the field's full height to centre what it holds; each user adds `left` or `right`.
 */
const inside: ViewStyle = { position: 'absolute', top: 0, bottom: 0, justifyContent: 'center' };

/**
 * Gives the left padding that keeps typed text clear of a prefix or an icon.
 */
function startPad(leading: IconName | undefined, prefix: string | undefined): number {
  // Allows 12 for each character: a prefix of two gives `space[4]` + 24 + `space[1]`. If it then
  // measures 40, the caller compares this with `space[4]` + 40 and takes the larger. A prefix goes
  // before an icon here.
  if (prefix) return space[4] + 12 * prefix.length + space[1];
  return leading ? space[4] + iconSize.md + space[2] : space[4];
}

/**
 * Lies over the right end of the field, where `Input` reserves `control.input` of padding whenever
 * `onClear` or secure entry is set, so the text doesn't shift when the clear button comes and
 * goes.
 */
function EndButton({ icon, label, onPress }: { icon: IconName; label: string; onPress: () => void }) {
  return (
    <Press
      label={label}
      onPress={onPress}
      reach={10}
      style={[inside, { right: 0, paddingHorizontal: space[4] }]}
    >
      <Icon name={icon} size={iconSize.md} color={colors.textFaint} />
    </Press>
  );
}
