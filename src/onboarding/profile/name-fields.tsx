/*
 * Renders the name and username inputs of the profile step. Both are controlled by the form they
 * are given: text goes out through its type functions and comes back as values and a status, which
 * choose the labels, notes, edge colours and the check mark. The one state kept here is the check
 * mark's animation.
 */
import { useEffect } from 'react';
import { StyleSheet, type TextInput, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { USERNAME_MAX } from '@/core/people/usernames';
import {
  FIELD_EDGE,
  FIELD_EDGE_STRONG,
  FieldLabel,
  GLYPH,
  NEGATIVE,
  POSITIVE_INK,
} from '@/first-run/setup-chrome';
import { FAINT, Glyph24, MUTED, T, useStill, WHITE } from '@/first-run/story-kit';
import { duration } from '@/ui/base/motion';
import { TextField } from '../text-field';
import { Note } from './note';
import type { ProfileStepForm } from './use-profile-step';

/**
 * The form's ask picks the shape: “given” shows the name as plain text without an input,
 * “optional” adds a hint and a note, and “required” may take the focus.
 */
export function NameField({ form, onNext }: { form: ProfileStepForm; onNext: () => void }) {
  const { ask, name, user } = form;
  const given = ask === 'given';
  // The mark holds as long as the field still says what the account said: with “Ana” known, “Ana ”
  // keeps it and “Anna” drops it. Without the test for an empty name, a blank field would claim to
  // come from Google.
  const fromGoogle = user.provider === 'google' && user.name !== '' && name.trim() === user.name;
  const optional = ask === 'optional';
  const head = (
    <View style={styles.head}>
      <FieldLabel>NAME</FieldLabel>
      {given || fromGoogle ? (
        <View style={styles.source}>
          <Glyph24 d={GLYPH.check} size={13} color={POSITIVE_INK} stroke={2.5} />
          <T size={12} line={14} weight="600" color={POSITIVE_INK} grows>
            {given ? 'From Apple' : 'From Google'}
          </T>
        </View>
      ) : (
        optional && (
          <T size={12} line={14} color={MUTED} grows>
            Optional
          </T>
        )
      )}
    </View>
  );
  if (given) {
    // Grouped into one element, so a screen reader speaks the name and its source together.
    return (
      <View accessible accessibilityLabel={`Name, ${user.name}, from Apple`}>
        {head}
        <T size={22} line={28} weight="600" grows style={{ marginTop: 8 }}>
          {user.name}
        </T>
        <Note text="You can change it any time in Edit profile." />
      </View>
    );
  }
  return (
    <>
      {head}
      <TextField
        label={optional ? 'Name, optional' : 'Name'}
        placeholder={optional ? 'Your name (optional)' : 'Your name'}
        value={name}
        onChangeText={form.typeName}
        autoFocus={ask === 'required' && user.name === ''}
        autoCapitalize="words"
        autoComplete="name"
        returnKeyType="next"
        submitBehavior="submit"
        onSubmitEditing={onNext}
      />
      {optional && !name.trim() && (
        <Note
          text={`Leave it blank and housemates see “${form.nameToSave}”. You can change it any time in Edit profile.`}
        />
      )}
    </>
  );
}

const STATUS_COLORS = { muted: MUTED, positive: POSITIVE_INK, negative: NEGATIVE };

export function UsernameField({ form, inputRef }: { form: ProfileStepForm; inputRef: React.Ref<TextInput> }) {
  const { status, username } = form;
  // Being free is tested first, so it wins over the tone. Neither free nor negative, as with a
  // muted status, gives the strong edge.
  const edge = status.free ? FIELD_EDGE : status.tone === 'negative' ? NEGATIVE : FIELD_EDGE_STRONG;
  return (
    <>
      <FieldLabel>USERNAME</FieldLabel>
      <TextField
        inputRef={inputRef}
        label="Username"
        edge={edge}
        before={
          <T size={16} line={21} weight="600" color={FAINT} grows style={{ marginRight: -8 }}>
            @
          </T>
        }
        after={status.free && <FreeCheck />}
        value={username}
        onChangeText={form.typeUsername}
        // One more than may be, so that too long a name is told and not cut.
        maxLength={USERNAME_MAX + 1}
        autoCapitalize="none"
        autoCorrect={false}
        spellCheck={false}
        autoComplete="username-new"
        returnKeyType="done"
      />
      <Note text={status.text} color={STATUS_COLORS[status.tone]} />
    </>
  );
}

/**
 * Mounted when the username becomes free and unmounted when it stops being so, which is why the
 * animation starts afresh each time.
 */
function FreeCheck() {
  const still = useStill();
  // With reduced movement it starts at its end value, so the timing below changes nothing that can
  // be seen.
  const grown = useSharedValue(still ? 1 : 0);
  useEffect(() => {
    grown.value = withTiming(1, { duration: duration.fast });
  }, [grown]);
  // Halfway, at 0.5, the mark is half opaque and at 0.9 of its size.
  const look = useAnimatedStyle(() => ({
    opacity: grown.value,
    transform: [{ scale: 0.8 + 0.2 * grown.value }],
  }));
  return (
    <Animated.View style={[styles.free, look]}>
      <Glyph24 d={GLYPH.check} size={13} color={WHITE} stroke={3} />
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  source: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  free: {
    width: 24,
    height: 24,
    borderRadius: 12,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: POSITIVE_INK,
  },
});
