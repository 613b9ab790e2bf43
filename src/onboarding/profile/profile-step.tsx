import { type ReactNode, useEffect, useRef, useState } from 'react';
import { StyleSheet, type TextInput, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { formatAddress } from '@/core/address';
import type { PickedAddress } from '@/core/invitations/first-run';
import { USERNAME_MAX } from '@/core/people/usernames';
import { settleWithin } from '@/core/settle-within';
import { type afterProfile, useFlow } from '@/first-run/flow';
import {
  Enter,
  FIELD_EDGE,
  FIELD_EDGE_STRONG,
  FieldLabel,
  fieldBox,
  GLYPH,
  Heading,
  NEGATIVE,
  POSITIVE_INK,
  Sub,
} from '@/first-run/setup-chrome';
import { Cta, FAINT, Glyph24, INK, MARIGOLD, MUTED, T, useStill, WHITE } from '@/first-run/story-kit';
import { hapticSelect, hapticSuccess } from '@/platform/haptics';
import { showProblem } from '@/shell/alerts';
import { duration } from '@/ui/base/motion';
import { Press } from '@/ui/controls/press';
import { AddressSheet } from '../address/address-sheet';
import { StepPage } from '../step-page';
import { TextField } from '../text-field';
import { PhotoRow } from './photo-row';
import { saveProfile } from './save-profile';
import { type ProfileStepForm, useProfileStep } from './use-profile-step';
import { YearSheet } from './year-sheet';

const HOUSE_CHECK_MS = 3000;

export type AfterProfile = ReturnType<typeof afterProfile>;

type ProfileStepProps = {
  /** Where the first run goes next, with the address that was asked for. */
  onSaved?: (next: AfterProfile, address: PickedAddress | null) => Promise<void>;
  /** Turns it into the step of a trip's guest, who is asked for neither year nor address. */
  trip?: {
    sub: string;
    cta: string;
    /** Runs before each try to save. */
    beforeSave: () => Promise<void>;
    onSaved: () => Promise<void>;
    /** Above the button. */
    above: ReactNode;
  };
};

/** A signed-in newcomer's name, username, photo, year and address. */
export function ProfileStep({ onSaved, trip }: ProfileStepProps) {
  const { effects } = useFlow();
  const forTrip = trip !== undefined;
  const form = useProfileStep({ forTrip });
  const [sheet, setSheet] = useState<'year' | 'address' | null>(null);
  const [saving, setSaving] = useState(false);
  const usernameField = useRef<TextInput>(null);
  const { user, address } = form;

  async function save(): Promise<void> {
    if (saving || !form.ready || !user.userId) return;
    setSaving(true);
    await trip?.beforeSave().catch(() => {});
    const failure = await saveProfile(form, effects, { forTrip });
    if (failure) {
      setSaving(false);
      showProblem({ ...failure, ghost: 'person', retry: () => void save() });
      return;
    }
    if (trip) {
      hapticSuccess();
      await trip.onSaved().catch(() => {});
      setSaving(false);
      return;
    }
    const picked = form.asksAddress && address ? address : null;
    const hasHovi = picked && (await settleWithin(form.addressCheck(picked), HOUSE_CHECK_MS, null));
    hapticSuccess();
    await onSaved?.(form.next, picked && { ...picked, hasHovi });
    setSaving(false);
  }

  return (
    <>
      <StepPage
        foot={
          <>
            {trip?.above}
            <Cta
              label={trip?.cta ?? 'Continue'}
              disabled={!form.ready}
              loading={saving}
              onPress={() => void save()}
            />
          </>
        }
      >
        <Heading>Your profile.</Heading>
        <Sub>{trip?.sub ?? 'Housemates see your photo, name and username.'}</Sub>
        <Block order={0}>
          <PhotoRow form={form} />
        </Block>
        <Block order={1}>
          <NameBlock form={form} onNext={() => usernameField.current?.focus()} />
        </Block>
        <Block order={2}>
          <UsernameBlock form={form} inputRef={usernameField} />
        </Block>
        {!forTrip && (
          <Block order={3}>
            <FieldLabel>IN AUSTRALIA SINCE</FieldLabel>
            <FieldButton
              label={`In Australia since${form.year ? ` ${form.year}. Change` : '. Pick a year'}`}
              value={form.year?.toString()}
              placeholder="Pick a year"
              after={<Glyph24 d={GLYPH.chevronDown} size={18} color={FAINT} />}
              onPress={() => setSheet('year')}
            />
          </Block>
        )}
        {form.asksAddress && (
          <Block order={4}>
            <FieldLabel>ADDRESS</FieldLabel>
            <FieldButton
              label={address ? `Address, ${address.formatted}. Change` : 'Address. Search your address'}
              value={address && formatAddress(address.parts)}
              placeholder="Search your address"
              before={<Glyph24 d={GLYPH.pin} size={18} color={MARIGOLD} />}
              after={
                <T size={14} line={18} weight="600" color={MUTED}>
                  {address ? 'Change' : 'Search'}
                </T>
              }
              onPress={() => setSheet('address')}
            />
            <Note text="Only your housemates see it. One Hovi per address." />
          </Block>
        )}
      </StepPage>
      <YearSheet
        visible={sheet === 'year'}
        value={form.year}
        onPick={(year) => {
          form.pickYear(year);
          setSheet(null);
        }}
        onClose={() => setSheet(null)}
      />
      <AddressSheet
        visible={sheet === 'address'}
        current={address}
        onPick={(picked) => {
          setSheet(null);
          form.pickAddress(picked);
        }}
        onClose={() => setSheet(null)}
      />
    </>
  );
}

function Block({ order, children }: { order: number; children: ReactNode }) {
  return (
    <Enter delay={120 + 60 * order} style={{ marginTop: 24 }}>
      {children}
    </Enter>
  );
}

const Note = ({ text, color = MUTED }: { text: string; color?: string }) => (
  <T size={13} line={18} color={color} grows aria-live="polite" style={{ marginTop: 8 }}>
    {text}
  </T>
);

function NameBlock({ form, onNext }: { form: ProfileStepForm; onNext: () => void }) {
  const { ask, name, user } = form;
  const given = ask === 'given';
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

function UsernameBlock({ form, inputRef }: { form: ProfileStepForm; inputRef: React.Ref<TextInput> }) {
  const { status, username } = form;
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

function FreeCheck() {
  const still = useStill();
  const grown = useSharedValue(still ? 1 : 0);
  useEffect(() => {
    grown.value = withTiming(1, { duration: duration.fast });
  }, [grown]);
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

type FieldButtonProps = {
  label: string;
  value?: string | null;
  placeholder: string;
  before?: ReactNode;
  after: ReactNode;
  onPress: () => void;
};

/** Looks like a field, and opens a sheet. */
const FieldButton = ({ label, value, placeholder, before, after, onPress }: FieldButtonProps) => (
  <Press
    label={label}
    onPress={() => {
      hapticSelect();
      onPress();
    }}
    style={fieldBox()}
    pressedStyle={{ opacity: 0.7 }}
  >
    {before}
    <T
      size={16}
      line={21}
      weight={value ? '600' : '400'}
      color={value ? INK : FAINT}
      grows
      numberOfLines={1}
      style={{ flex: 1 }}
    >
      {value || placeholder}
    </T>
    {after}
  </Press>
);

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
