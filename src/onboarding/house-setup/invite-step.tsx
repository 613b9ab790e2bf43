import { router } from 'expo-router';
import { useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { FadeIn } from 'react-native-reanimated';
import { joinUrl } from '@/core/invitations/join-codes';
import { seatsWaitingLabel } from '@/first-run/flow';
import { DashedSeat, Enter, FieldLabel, GLYPH, Heading, Sub } from '@/first-run/setup-chrome';
import { Cta, EDGE, Glyph24, HAIRLINE, INK, MUTED, T, useStill, WHITE } from '@/first-run/story-kit';
import { InviteCardHost, QRCode, type ShareableInvite, shareInvite } from '@/inviting';
import { firstNameOr } from '@/money/person-labels';
import { hapticSelect } from '@/platform/haptics';
import { nameLines, useLargeLetters } from '@/ui/base/font-scale';
import { duration } from '@/ui/base/motion';
import { Press } from '@/ui/controls/press';
import { StepPage } from '../step-page';
import type { Seat } from './build-house';

/** Stands for a code where there is no house. */
const SAMPLE_CODE = '7F3A9C';

type InviteStepProps = {
  houseName: string;
  code: string | null;
  seats: Seat[];
  inviterName: string | null;
  /** Shows the step without sharing or leading anywhere. */
  preview: boolean;
  onContinue: () => void;
};

export function InviteStep({ houseName, code, seats, inviterName, preview, onContinue }: InviteStepProps) {
  const shown = code ?? (preview ? SAMPLE_CODE : null);
  const card = useRef<View>(null);
  const [sharing, setSharing] = useState(false);
  /** Side by side, large letters would run out of the buttons. */
  const stacked = useLargeLetters();
  const invite: ShareableInvite | null =
    code && !preview
      ? {
          kind: 'house',
          name: houseName,
          from: firstNameOr(inviterName, undefined),
          code,
          link: joinUrl(code),
        }
      : null;

  async function share(): Promise<void> {
    hapticSelect();
    if (!invite || sharing) return;
    setSharing(true);
    await shareInvite(card, invite).catch(() => {});
    setSharing(false);
  }

  return (
    <>
      <StepPage foot={<Cta label="Continue" onPress={onContinue} />}>
        <Enter>
          <Heading>Get your housemates in.</Heading>
          <Sub>{`They tap the link and land straight in ${houseName}. Nobody joins without saying yes.`}</Sub>
        </Enter>
        {shown && (
          <Enter delay={120} style={[styles.card, styles.code]}>
            <Enter delay={200} rise={0}>
              <View accessible accessibilityRole="image" accessibilityLabel="House QR code">
                <QRCode value={joinUrl(shown)} size={112} />
              </View>
            </Enter>
            <View style={styles.codeSide}>
              <FieldLabel>HOUSE CODE</FieldLabel>
              <CodeCharacters code={shown} />
              <View style={styles.lasts}>
                <Glyph24 d={GLYPH.clock} size={14} color={MUTED} />
                <T size={13} line={18} color={MUTED} grows style={{ flexShrink: 1 }}>
                  Works for 24 hours
                </T>
              </View>
            </View>
          </Enter>
        )}
        <Enter delay={240} style={[styles.buttons, stacked && { flexDirection: 'column' }]}>
          <PillButton
            ink
            label="Share link"
            glyph={GLYPH.share}
            busy={sharing}
            onPress={() => void share()}
          />
          <PillButton
            label="Email"
            glyph={GLYPH.mail}
            onPress={() => {
              hapticSelect();
              if (!preview) router.push('/add-housemates');
            }}
          />
        </Enter>
        {seats.length > 0 && (
          <Enter delay={320} style={[styles.card, { marginTop: 16 }]}>
            <FieldLabel>{seatsWaitingLabel(seats.length)}</FieldLabel>
            {seats.map(({ id, name }, index) => (
              <Enter key={id} delay={400 + 60 * index} style={[styles.seat, index > 0 && styles.line]}>
                <DashedSeat size={36} glyph={false} />
                <View style={{ flex: 1 }}>
                  <T size={15} line={20} weight="600" grows numberOfLines={nameLines()}>
                    {name}
                  </T>
                  <T size={13} line={18} color={MUTED} grows>
                    Waiting for the link
                  </T>
                </View>
              </Enter>
            ))}
          </Enter>
        )}
      </StepPage>
      {invite && <InviteCardHost ref={card} invite={invite} />}
    </>
  );
}

function CodeCharacters({ code }: { code: string }) {
  const still = useStill();
  return (
    <View
      accessible
      accessibilityLabel={`House code ${[...code].join(' ')}`}
      style={{ flexDirection: 'row', flexWrap: 'wrap' }}
    >
      {[...code].map((character, index) => (
        <Animated.View
          // biome-ignore lint/suspicious/noArrayIndexKey: a character is its place
          key={index}
          entering={still ? undefined : FadeIn.duration(duration.fast).delay(320 + 50 * index)}
        >
          <T size={28} line={34} weight="700" track={3}>
            {character}
          </T>
        </Animated.View>
      ))}
    </View>
  );
}

type PillButtonProps = {
  label: string;
  glyph: string;
  ink?: boolean;
  busy?: boolean;
  onPress: () => void;
};

function PillButton({ label, glyph, ink = false, busy = false, onPress }: PillButtonProps) {
  const color = ink ? WHITE : INK;
  return (
    <Press
      label={label}
      busy={busy}
      disabled={busy}
      onPress={onPress}
      style={[styles.pill, ink && { borderWidth: 0, backgroundColor: INK }, busy && { opacity: 0.6 }]}
      pressedStyle={{ transform: [{ scale: 0.98 }] }}
    >
      <Glyph24 d={glyph} size={18} color={color} />
      <T size={15} line={20} weight="600" color={color} grows numberOfLines={1}>
        {label}
      </T>
    </Press>
  );
}

/** Puts the invitations off, from the top bar. */
export const LaterLink = ({ onPress }: { onPress: () => void }) => (
  <Press
    label="Later"
    reach={8}
    onPress={onPress}
    style={{ paddingVertical: 12 }}
    pressedStyle={{ opacity: 0.5 }}
  >
    <T size={15} line={20} weight="500" color={MUTED}>
      Later
    </T>
  </Press>
);

const styles = StyleSheet.create({
  card: { padding: 16, borderWidth: 1, borderColor: EDGE, borderRadius: 20, backgroundColor: WHITE },
  code: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 16, marginTop: 20 },
  /** Goes below the square where it would have to break the code. */
  codeSide: { flexGrow: 1, flexShrink: 1, flexBasis: 150, gap: 6 },
  lasts: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  buttons: { flexDirection: 'row', gap: 10, marginTop: 12 },
  pill: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    minHeight: 52,
    borderWidth: 1,
    borderColor: EDGE,
    borderRadius: 999,
    backgroundColor: WHITE,
  },
  seat: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingVertical: 10 },
  line: { borderTopWidth: 1, borderTopColor: HAIRLINE },
});
