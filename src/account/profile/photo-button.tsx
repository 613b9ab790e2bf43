/*
 * Draws the profile photo with a round badge on it and, on a press, opens a sheet to choose a
 * photo or remove the one shown. The photo, the busy state and both actions come from
 * useProfilePhoto, which reports failures to the page through setProblem. The one piece of state
 * kept here is whether the sheet is open. A chosen row closes the sheet first and then hands its
 * action to afterSheets.
 */
import { useState } from 'react';
import { ActivityIndicator, View } from 'react-native';
import type { BannerProblem } from '@/core/problems';
import type { ProfileRecord } from '@/core/records';
import { Avatar, colors, iconSize, radius, Sheet, SheetAction, space } from '@/ui';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';
import { afterSheets } from '@/ui/sheets/sheet-tracker';
import { useProfilePhoto } from './use-profile-photo';

/**
 * Width and height are the same, so the full radius makes a circle. React Native draws the border
 * inside that size: 28 less 2 on either side leaves 24 for the accent colour.
 */
const BADGE = 28;

type PhotoButtonProps = { profile: ProfileRecord; setProblem: (problem: BannerProblem | null) => void };

/** The user's face; a press offers another photo or none. */
export function PhotoButton({ profile, setProblem }: PhotoButtonProps) {
  const photo = useProfilePhoto(profile, setProblem);
  const [choosing, setChoosing] = useState(false);
  // Wraps a photo action as a press handler. The sheet is told to close before the step is queued,
  // because a step can put up something of its own, as remove does with its confirmation.
  const leave = (step: () => Promise<void>) => () => {
    setChoosing(false);
    afterSheets(() => void step());
  };
  return (
    <View style={{ alignItems: 'center', marginBottom: space[6] }}>
      <Press
        label={photo.shown ? 'Change or remove your photo' : 'Add a profile photo'}
        busy={photo.busy}
        disabled={photo.busy}
        onPress={() => setChoosing(true)}
        pressedStyle={{ opacity: 0.6, transform: [{ scale: 0.97 }] }}
      >
        <Avatar size="lg" name={profile.name || 'Hovi'} imageUrl={photo.shown} />
        <View
          style={{
            position: 'absolute',
            right: -space[1],
            bottom: -space[1],
            width: BADGE,
            height: BADGE,
            borderRadius: radius.full,
            borderWidth: 2,
            borderColor: colors.bg,
            backgroundColor: colors.accent,
            alignItems: 'center',
            justifyContent: 'center',
          }}
        >
          {photo.busy ? (
            <ActivityIndicator size="small" color={colors.onAccent} />
          ) : (
            <Icon name="add" size={iconSize.sm} color={colors.onAccent} />
          )}
        </View>
      </Press>
      <Sheet visible={choosing} title="Profile photo" onClose={() => setChoosing(false)}>
        <SheetAction
          icon="image-outline"
          title={photo.shown ? 'Choose a new photo' : 'Choose a photo'}
          onPress={leave(photo.change)}
          last={!photo.shown}
        />
        {photo.shown && (
          <SheetAction
            icon="trash-outline"
            tint={colors.negative}
            title="Remove photo"
            onPress={leave(photo.remove)}
            last
          />
        )}
      </Sheet>
    </View>
  );
}
