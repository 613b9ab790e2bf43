/*
 * Tells the user that there is already a house at the address they picked, and offers ways on:
 * scan its QR, type its code, skip, or start a separate house. The screen keeps no choice of its
 * own and hands each press to a callback of its parent. Its parts enter one after another by
 * growing delays, from the greeting and the address card down to the buttons at the foot.
 */
import { type ReactNode, useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import type { PickedAddress } from '@/core/address';
import { Enter, GLYPH, Pill, WASH } from '@/first-run/setup-chrome';
import { Glyph24, GOLD_INK, MUTED, T, useStill, WHITE } from '@/first-run/story-kit';
import { hapticSelect } from '@/platform/haptics';
import { motion } from '@/ui/base/motion';
import { Press } from '@/ui/controls/press';
import { StepPage } from '../step-page';
import { AddressCard } from './address-card';
import { HOUSE, KEYBOARD } from './glyphs';
import { type Greeted, Greeting } from './greeting';

/**
 * Used both as the line under the skip label and as the button's accessibility hint, so what is
 * read out matches what is seen.
 */
const SKIP_NOTE = 'Keep this address and use Hovi without joining a house.';

type HouseExistsStepProps = Greeted & {
  address: PickedAddress;
  /** Joins the house that is there, by a QR code or a typed one. */
  onCode: () => void;
  /** Finishes without a house. */
  onSkip: () => void;
  /**
   * True while a skip is being carried out. The skip button is then disabled and dimmed, so a
   * second press can't start another.
   */
  skipBusy: boolean;
  /** A separate house at the same address. */
  onStartOwn: () => void;
};

/**
 * What is left after the named props is the user's id, first name and photo, which go on to
 * Greeting as they are.
 */
export function HouseExistsStep({
  address,
  onCode,
  onSkip,
  skipBusy,
  onStartOwn,
  ...greeted
}: HouseExistsStepProps) {
  // Shared by the QR button and the code button, since both lead to the same way of joining.
  function byCode(): void {
    hapticSelect();
    onCode();
  }
  // The delays run from 280 for the card and 400 for the notice to 520, 600 and 680 for the
  // buttons. A part added between them needs a delay that fits its place.
  return (
    <StepPage
      highFoot
      foot={
        <View style={{ gap: 10 }}>
          <Enter delay={520}>
            <Pill ink label="Scan the house QR" icon={glyph(GLYPH.qr)} onPress={byCode} />
          </Enter>
          <Enter delay={600}>
            <Pill label="Enter the code" icon={glyph(KEYBOARD)} onPress={byCode} />
          </Enter>
          <Enter delay={680}>
            <Press
              label="Skip for now"
              accessibilityHint={SKIP_NOTE}
              disabled={skipBusy}
              onPress={onSkip}
              style={[styles.skip, skipBusy && { opacity: 0.4 }]}
              pressedStyle={{ opacity: 0.5 }}
            >
              <T size={15} line={20} weight="600" grows>
                Skip for now
              </T>
              <T size={13} line={18} color={MUTED} grows style={{ textAlign: 'center' }}>
                {SKIP_NOTE}
              </T>
            </Press>
          </Enter>
        </View>
      }
    >
      <Greeting {...greeted} Photo={ScaleIn} />
      <Enter delay={280} rise={8} style={{ marginTop: 20 }}>
        <AddressCard address={address} />
      </Enter>
      <Enter delay={400} rise={0} style={styles.notice}>
        <View style={styles.tile}>
          <Glyph24 d={HOUSE} size={20} color={GOLD_INK} />
        </View>
        <View accessibilityRole="summary" style={{ flex: 1, alignItems: 'flex-start' }}>
          <T size={16} line={22} weight="700" grows>
            There’s already a house here.
          </T>
          <T size={14} line={20} color={MUTED} grows>
            Ask your housemates for the invite code.
          </T>
          <Press
            label="Different household here? Start your own house"
            reach={8}
            onPress={() => {
              hapticSelect();
              onStartOwn();
            }}
            style={{ marginTop: 10 }}
            pressedStyle={{ opacity: 0.5 }}
          >
            <T size={14} line={20} weight="500" grows style={{ textDecorationLine: 'underline' }}>
              Different household here? Start your own house
            </T>
          </Press>
        </View>
      </Enter>
    </StepPage>
  );
}

/**
 * Fixes the path and leaves the colour open until the icon is drawn, so one helper serves both the
 * dark button and the light one.
 */
const glyph = (path: string) => (color: string) => <Glyph24 d={path} size={20} color={color} />;

/**
 * The photo's entrance on this screen, given to Greeting in place of its default: it fades in
 * while it grows to full size.
 */
function ScaleIn({ children }: { children: ReactNode }) {
  const still = useStill();
  // Without motion it begins at its end value, so the photo is there from the first frame and the
  // effect has nothing to do.
  const progress = useSharedValue(still ? 1 : 0);
  // The shared value stays the same object between renders, so this runs on mount and again only
  // when `still` changes.
  useEffect(() => {
    if (!still) progress.value = withTiming(1, motion.timing());
  }, [still, progress]);
  // One value drives both, which keeps them in step: at 0.5 the photo is half opaque at a scale of
  // 0.95.
  const look = useAnimatedStyle(() => ({
    opacity: progress.value,
    transform: [{ scale: 0.9 + 0.1 * progress.value }],
  }));
  return <Animated.View style={look}>{children}</Animated.View>;
}

const styles = StyleSheet.create({
  notice: {
    flexDirection: 'row',
    gap: 12,
    marginTop: 16,
    padding: 16,
    borderRadius: 16,
    backgroundColor: WASH,
  },
  tile: {
    width: 40,
    height: 40,
    borderRadius: 12,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: WHITE,
  },
  skip: { alignItems: 'center', paddingVertical: 8 },
});
