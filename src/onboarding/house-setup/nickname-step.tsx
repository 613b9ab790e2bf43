import { useState } from 'react';
import { StyleSheet, TextInput, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import type { PickedAddress } from '@/core/address';
import { CHIP_EDGE, Enter, fieldBox, GLYPH, QuietLink } from '@/first-run/setup-chrome';
import { Cta, FAINT, Glyph24, INK, MUTED, T, WHITE } from '@/first-run/story-kit';
import { hapticSelect } from '@/platform/haptics';
import { fonts, MAX_FONT_SCALE } from '@/ui';
import { nameLines, useLargeLetters } from '@/ui/base/font-scale';
import { duration, motion, reduceMotion } from '@/ui/base/motion';
import { scaledText } from '@/ui/base/scaled-text';
import { Press } from '@/ui/controls/press';
import { StepPage } from '../step-page';
import { AddressCard } from './address-card';
import { type Greeted, Greeting } from './greeting';
import { cleanNickname, NICKNAME_MAX, nicknameReady, nicknameSuggestions } from './nickname-rules';

type NicknameStepProps = Greeted & {
  address: PickedAddress;
  nickname: string;
  onNickname: (nickname: string) => void;
  onContinue: () => void;
  /** Finishes without a house. */
  onJustMe: () => void;
  justMeBusy: boolean;
};

export function NicknameStep({
  address,
  nickname,
  onNickname,
  onContinue,
  onJustMe,
  justMeBusy,
  ...greeted
}: NicknameStepProps) {
  const drop = useSharedValue(1);
  const dropped = useAnimatedStyle(() => ({
    opacity: 0.3 + 0.7 * drop.value,
    transform: [{ translateY: (1 - drop.value) * -6 }],
  }));

  function pick(name: string): void {
    hapticSelect();
    onNickname(name);
    if (reduceMotion()) return;
    drop.value = 0;
    drop.value = withTiming(1, motion.timing(duration.fast));
  }

  return (
    <StepPage
      highFoot={useLargeLetters()}
      foot={
        // The link answers presses up to 6 points beyond itself.
        <View style={{ gap: 6 }}>
          <Cta label="Continue" disabled={!nicknameReady(nickname)} onPress={onContinue} />
          <QuietLink
            title="Not setting up a house? Just me for now"
            disabled={justMeBusy}
            onPress={onJustMe}
          />
        </View>
      }
    >
      <Greeting {...greeted} />
      <Enter delay={280} rise={8} style={{ marginTop: 20 }}>
        <AddressCard address={address} />
      </Enter>
      <Enter delay={400} style={{ marginTop: 24 }}>
        <T size={20} line={26} weight="700" grows accessibilityRole="header">
          Give your home a nickname
        </T>
        <T size={14} line={20} color={MUTED} grows style={{ marginTop: 2 }}>
          It’s what your housemates see on every bill.
        </T>
        <View style={fieldBox()}>
          <Animated.View style={[{ flex: 1 }, dropped]}>
            <TextInput
              aria-label="House nickname"
              placeholder="Give it a nickname"
              placeholderTextColor={FAINT}
              value={nickname}
              onChangeText={(text) => onNickname(cleanNickname(text))}
              maxLength={NICKNAME_MAX}
              autoCapitalize="words"
              returnKeyType="done"
              maxFontSizeMultiplier={MAX_FONT_SCALE}
              style={[styles.input, scaledText(styles.inputText, MAX_FONT_SCALE)]}
            />
          </Animated.View>
          <Glyph24 d={GLYPH.pencil} size={18} color={FAINT} />
        </View>
      </Enter>
      <View style={styles.chips}>
        {nicknameSuggestions(address.parts).map((name, index) => (
          <Enter key={name} delay={560 + 120 * index} rise={4} style={{ maxWidth: '100%' }}>
            <Chip label={name} on={name === nickname} onPress={() => pick(name)} />
          </Enter>
        ))}
      </View>
    </StepPage>
  );
}

type ChipProps = { label: string; on: boolean; onPress: () => void };

function Chip({ label, on, onPress }: ChipProps) {
  const [still] = useState(reduceMotion);
  const color = on ? WHITE : INK;
  return (
    <Press
      label={`Use ${label}`}
      selected={on}
      reach={6}
      onPress={onPress}
      style={[styles.chip, on && { borderColor: INK, backgroundColor: INK }]}
      pressedStyle={!still && { transform: [{ scale: 0.98 }] }}
    >
      <Glyph24 d={on ? GLYPH.check : GLYPH.plus} size={14} color={color} />
      <T
        size={14}
        line={18}
        weight="500"
        color={color}
        grows
        numberOfLines={nameLines()}
        style={{ flexShrink: 1 }}
      >
        {label}
      </T>
    </Press>
  );
}

const styles = StyleSheet.create({
  input: { minWidth: 0, paddingVertical: 12, color: INK },
  inputText: { fontFamily: fonts.semibold, fontWeight: '600', fontSize: 16, lineHeight: 21 },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 8, marginTop: 12 },
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    minHeight: 32,
    paddingHorizontal: 12,
    borderWidth: 1,
    borderColor: CHIP_EDGE,
    borderRadius: 16,
    backgroundColor: WHITE,
  },
});
