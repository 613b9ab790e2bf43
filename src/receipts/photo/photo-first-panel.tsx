import { useRef, useState } from 'react';
import { View } from 'react-native';
import { rilvaWall } from '@/core/diagnostics/trail';
import { openAppSettings } from '@/platform/app-settings';
import type { PhotoSource } from '@/platform/photo-picker';
import { Button, colors, control, ErrorText, pressedOpacity, radius, space, Text, wash } from '@/ui';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';
import { type PickedPhoto, type PickProblem, pickPhoto } from './pick-photo';

type PhotoFirstPanelProps = {
  tone?: 'house' | 'trip';
  onPicked: (photo: PickedPhoto) => void;
  onTypeIn: () => void;
};

/** Begins an expense with its photo, or without one. */
export function PhotoFirstPanel({ tone = 'house', onPicked, onTypeIn }: PhotoFirstPanelProps) {
  const [busy, setBusy] = useState<PhotoSource | null>(null);
  const [problem, setProblem] = useState<PickProblem | null>(null);
  const picking = useRef(false);
  const isTrip = tone === 'trip';
  const accent = isTrip ? colors.tripAccent : colors.accentInk;

  async function pick(source: PhotoSource): Promise<void> {
    if (picking.current) return;
    picking.current = true;
    setProblem(null);
    setBusy(source);
    const outcome = await pickPhoto(source);
    picking.current = false;
    setBusy(null);
    if (!outcome) return;
    if (outcome.problem === undefined) return onPicked(outcome.photo);
    setProblem(outcome);
    if (outcome.settings) rilvaWall(outcome.problem);
  }

  return (
    <View
      style={{
        gap: space[3],
        padding: space[5],
        borderRadius: radius.lg,
        backgroundColor: isTrip ? colors.tripWash : colors.accentWash,
      }}
    >
      <View
        style={{
          alignSelf: 'center',
          width: BADGE,
          height: BADGE,
          borderRadius: radius.full,
          backgroundColor: wash(accent, 0.16),
          alignItems: 'center',
          justifyContent: 'center',
        }}
      >
        <Icon name="receipt-outline" size={28} color={accent} />
      </View>
      <Text variant="title3" style={centred}>
        Got a photo of it?
      </Text>
      <Text color={colors.textMuted} style={centred}>
        A receipt, or a screenshot of the payment. Hovi reads what it can and only asks for the rest.
      </Text>
      <Button
        title="Take a photo"
        icon="camera-outline"
        variant={isTrip ? 'accent' : 'primary'}
        loading={busy === 'camera'}
        onPress={() => pick('camera')}
      />
      <Button
        title="Choose from library"
        icon="image-outline"
        variant="secondary"
        loading={busy === 'library'}
        onPress={() => pick('library')}
      />
      {problem && <ErrorText style={centred}>{problem.problem}</ErrorText>}
      {problem?.settings && openAppSettings && (
        <Press label="Open Settings" role="link" reach={8} onPress={openAppSettings}>
          <Text variant="caption" color={colors.accentInk} style={centred}>
            Open Settings
          </Text>
        </Press>
      )}
      <Press
        label="No photo, type it in"
        onPress={onTypeIn}
        style={{ minHeight: control.target, justifyContent: 'center' }}
        pressedStyle={{ opacity: pressedOpacity }}
      >
        <Text variant="bodyStrong" color={accent} style={centred}>
          No photo, type it in
        </Text>
      </Press>
    </View>
  );
}

const BADGE = 56;
const centred = { textAlign: 'center' } as const;
