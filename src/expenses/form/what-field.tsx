import type { Ref } from 'react';
import { StyleSheet, TextInput, View } from 'react-native';
import { AskLine, FromPhoto } from '@/receipts/parts';
import { colors, control, ErrorText, MAX_FONT_SCALE, radius, Skeleton, space, type } from '@/ui';
import { scaledText } from '@/ui/base/scaled-text';
import { barHeight } from './bar-height';

type WhatFieldProps = {
  value: string;
  onChangeText: (text: string) => void;
  inputRef?: Ref<TextInput>;
  placeholder: string;
  /** Colours the border while it asks. */
  tone: string;
  /** A photo has filled it in. */
  fromPhoto?: boolean;
  /** A photo is being read. */
  reading?: boolean;
  /** The photo did not tell what it was. */
  ask?: boolean;
  /** Saving was tried without it. */
  missing?: boolean;
  maxLength: number;
  editable?: boolean;
};

/** Where a member says what the money was for. */
export function WhatField({
  value,
  onChangeText,
  inputRef,
  placeholder,
  tone,
  fromPhoto = false,
  reading = false,
  ask = false,
  missing = false,
  maxLength,
  editable = true,
}: WhatFieldProps) {
  const waiting = reading && value === '';
  return (
    <View style={{ gap: space[2] }}>
      <View style={{ justifyContent: 'center' }}>
        <TextInput
          ref={inputRef}
          value={value}
          editable={editable}
          onChangeText={onChangeText}
          maxLength={maxLength}
          returnKeyType="done"
          placeholder={waiting ? '' : placeholder}
          placeholderTextColor={colors.textFaint}
          aria-label="What was it?"
          maxFontSizeMultiplier={MAX_FONT_SCALE}
          style={[
            scaledText(type.body, MAX_FONT_SCALE),
            styles.input,
            {
              borderWidth: missing || ask ? 2 : 1,
              borderColor: missing ? colors.negative : ask ? tone : colors.border,
            },
          ]}
        />
        {waiting && (
          <View style={styles.bar}>
            <Skeleton width={168} height={barHeight('body')} tone={0.1} />
          </View>
        )}
      </View>
      <BelowField fromPhoto={fromPhoto} ask={ask} missing={missing} />
    </View>
  );
}

const COULD_NOT_TELL = 'Couldn’t tell what it was. Add a few words.';

function BelowField({ fromPhoto, ask, missing }: { fromPhoto: boolean; ask: boolean; missing: boolean }) {
  if (fromPhoto) return <FromPhoto />;
  if (ask) return <AskLine>{COULD_NOT_TELL}</AskLine>;
  if (!missing) return null;
  return <ErrorText>Add what it was.</ErrorText>;
}

const styles = StyleSheet.create({
  input: {
    height: control.input,
    paddingVertical: 0,
    paddingHorizontal: space[4],
    borderRadius: radius.md,
    backgroundColor: colors.sunk,
    color: colors.text,
  },
  bar: { position: 'absolute', left: space[4], pointerEvents: 'none' },
});
