/*
 * Shows the user's photo or initials beside a button, and lets either be pressed to change the
 * photo. The picked address goes to the form, which hands it back as the photo to draw. During a
 * change a spinner replaces the photo, so the photo and its badge mount anew afterwards and the
 * badge waits for the new picture.
 */
import { useEffect, useState } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { useFlow } from '@/first-run/flow';
import { GLYPH, MyPhoto } from '@/first-run/setup-chrome';
import { EDGE, Glyph24, INK, MARIGOLD, MUTED, T, WHITE } from '@/first-run/story-kit';
import { hapticSelect } from '@/platform/haptics';
import { showProblem } from '@/shell/alerts';
import { motion, ms } from '@/ui/base/motion';
import { Press } from '@/ui/controls/press';
import type { ProfileStepForm } from './use-profile-step';

const SIZE = 72;
/** The badge doesn't wait longer for a slow photo. */
const BADGE_AFTER_MS = 1500;

export function PhotoRow({ form }: { form: ProfileStepForm }) {
  const { effects } = useFlow();
  const [changing, setChanging] = useState(false);
  const { userId, name, googlePhoto, provider } = form.user;
  // A photo held by the form wins over the one from Google.
  const photo = form.photo ?? googlePhoto;
  const label = photo ? 'Change photo' : 'Add a photo';
  // Typed text counts before the known name, except where the name is given and there is no field.
  // With “  ” typed and “Ana” known this is “Ana”; with neither it is “?”.
  const initials = (form.ask === 'given' ? name : form.name.trim() || name) || '?';

  async function change(): Promise<void> {
    hapticSelect();
    // Both the photo and the pill lead here, so a second press during a change must stop at this
    // line.
    if (!userId || changing) return;
    setChanging(true);
    try {
      const address = await effects.changePhoto(userId);
      // Without an address the form keeps the photo it had.
      if (address) form.takePhoto(address);
    } catch (error) {
      showProblem({
        title: 'Couldn’t change your photo',
        ghost: 'person',
        error,
        // This closure comes from a render in which changing was false, so the retry gets past the
        // check above.
        retry: () => void change(),
      });
    }
    // Reached after success and failure alike, since the catch swallows the error; otherwise the
    // spinner would stay.
    setChanging(false);
  }

  return (
    <View style={styles.row}>
      <Press label={label} busy={changing} onPress={() => void change()} pressedStyle={{ opacity: 0.8 }}>
        {changing ? (
          <View style={styles.changing}>
            <ActivityIndicator color={MUTED} />
          </View>
        ) : (
          <PhotoWithBadge id={userId} name={initials} uri={photo} />
        )}
      </Press>
      <View style={{ flex: 1, gap: 8, alignItems: 'flex-start' }}>
        {photo && (
          <T size={13} line={18} color={MUTED} grows>
            {form.photoChanged || provider !== 'google' ? 'Your photo' : 'Photo from your Google account'}
          </T>
        )}
        <Press
          label={label}
          reach={4}
          onPress={() => void change()}
          style={styles.pill}
          pressedStyle={{ opacity: 0.6 }}
        >
          <T size={14} line={18} weight="600" grows style={{ textAlign: 'center' }}>
            {label}
          </T>
        </Press>
      </View>
    </View>
  );
}

/**
 * The badge stays hidden until the photo has appeared or the wait is over, whichever comes first.
 * Without a photo there is nothing to wait for, and it shows from the first frame.
 */
function PhotoWithBadge({ id, name, uri }: { id: string; name: string; uri: string | null }) {
  const [settled, setSettled] = useState(!uri);
  // Runs once for each mount. If the photo was shown earlier, the timer sets the same value again,
  // which changes nothing.
  useEffect(() => {
    const timer = setTimeout(() => setSettled(true), BADGE_AFTER_MS);
    return () => clearTimeout(timer);
  }, []);
  const shown = useSharedValue(uri ? 0 : 1);
  useEffect(() => {
    if (settled) shown.value = withTiming(1, motion.timing(ms(motion.fast)));
  }, [settled, shown]);
  // The badge grows from 0.86 to full size as it fades in; halfway it is at 0.93.
  const look = useAnimatedStyle(() => ({
    opacity: shown.value,
    transform: [{ scale: 0.86 + 0.14 * shown.value }],
  }));
  return (
    <>
      <MyPhoto id={id} name={name} uri={uri} size={SIZE} onShown={() => setSettled(true)} />
      <Animated.View style={[styles.badge, look]}>
        <Glyph24 d={GLYPH.camera} size={15} color={INK} />
      </Animated.View>
    </>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 16 },
  changing: {
    width: SIZE,
    height: SIZE,
    borderRadius: SIZE / 2,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: WHITE,
  },
  badge: {
    position: 'absolute',
    right: -4,
    bottom: -4,
    width: 28,
    height: 28,
    borderRadius: 14,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 2,
    borderColor: WHITE,
    backgroundColor: MARIGOLD,
  },
  pill: {
    justifyContent: 'center',
    minHeight: 36,
    paddingHorizontal: 14,
    borderWidth: 1,
    borderColor: EDGE,
    borderRadius: 999,
    backgroundColor: WHITE,
  },
});
