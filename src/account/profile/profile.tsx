/*
 * Lays out the page on which the user edits their photo, name, username, address and year of
 * arrival. The values, checks and saving live in useProfileForm; the fields show its state and
 * send each edit back through form.change. Save answers with the name of the first wrong field,
 * and the page moves the focus there. The photo works apart from the Save button but shares the
 * form's problem banner.
 */
import { type Ref, useRef } from 'react';
import { type TextInput, View } from 'react-native';
import { COUNTRY } from '@/core/address';
import { USERNAME_MAX, usernameChangeAvailableAt } from '@/core/people/usernames';
import type { ProfileRecord } from '@/core/records';
import { useSession } from '@/core/session/session-provider';
import { ARRIVED_FROM } from '@/onboarding';
import { Button, colors, ErrorText, Group, Input, space, Text } from '@/ui';
import { DraftRestored, PageProblem } from '@/ui/states';
import { AccountPage } from '../account-page';
import { NextChange } from '../username/next-change';
import { UsernameVerdictLine } from '../username/username-verdict-line';
import { AddressField } from './address-field';
import { PhotoButton } from './photo-button';
import { type ProfileForm, useProfileForm } from './use-profile-form';

const NAME_MAX = 60;

/** What friends and housemates see of the user, and their address, which nobody else sees. */
export function Profile() {
  // The page stays empty until both the session and the profile are there. The key starts a new
  // form for another profile id, since the form takes the profile into its state on the first
  // render; a refreshed record with the same id keeps what has been typed.
  const { session, profile } = useSession();
  return (
    <AccountPage title="Your profile">
      {session && profile && <ProfilePage key={profile.id} profile={profile} />}
    </AccountPage>
  );
}

function ProfilePage({ profile }: { profile: ProfileRecord }) {
  const form = useProfileForm(profile);
  // The keys must match the field names that form.save can answer with, as save below looks the
  // input up by that name. The address has no entry because it is never reported as wrong.
  const inputs = {
    name: useRef<TextInput>(null),
    username: useRef<TextInput>(null),
    arrived: useRef<TextInput>(null),
  };

  async function save(): Promise<void> {
    // Null covers several outcomes: saved, nothing to save, a save already running, or a failure
    // that has been shown elsewhere. In none of them does the focus move.
    const wrong = await form.save();
    // Focusing waits for the next frame instead of happening in the middle of the state change
    // save has just made, and does nothing if the input is gone by then.
    if (wrong) requestAnimationFrame(() => inputs[wrong].current?.focus());
  }

  return (
    <>
      <PageProblem problem={form.problem} />
      <PhotoButton profile={profile} setProblem={form.setProblem} />
      {form.draftRestored && (
        <View style={{ marginBottom: space[4] }}>
          <DraftRestored onClear={form.clearDraft} />
        </View>
      )}
      <Group title="About you">
        <View style={{ padding: space[4] }}>
          <Input
            ref={inputs.name}
            label="Name"
            placeholder="Your name"
            value={form.fields.name}
            onChangeText={(name) => form.change({ name })}
            autoCapitalize="words"
            autoComplete="name"
            maxLength={NAME_MAX}
            error={form.tried && !form.changes.nameOk ? 'Add your name' : undefined}
          />
          <UsernameField form={form} profile={profile} ref={inputs.username} />
          <AddressField
            picked={form.fields.address}
            saved={form.savedAddress}
            onPick={(address) => form.change({ address })}
          />
          <ArrivedField form={form} profile={profile} ref={inputs.arrived} />
        </View>
      </Group>
      <Button title="Save" loading={form.saving} onPress={() => void save()} />
      <Text variant="caption" color={colors.textFaint} style={{ marginTop: space[4], textAlign: 'center' }}>
        Friends see your name, @username, photo and suburb.
      </Text>
    </>
  );
}

type FieldProps = { form: ProfileForm; profile: ProfileRecord; ref: Ref<TextInput> };

/**
 * While a date for the next change exists, the input is locked and that date takes the place of
 * the verdict. The form holds the username to the stored one under the same condition, so the two
 * must go on using the same function.
 */
function UsernameField({ form, profile, ref }: FieldProps) {
  const nextChange = usernameChangeAvailableAt(profile);
  return (
    <>
      <Input
        ref={ref}
        label="Username"
        prefix="@"
        placeholder="e.g. kemo_l"
        value={form.fields.username}
        onChangeText={(username) => form.change({ username })}
        editable={!nextChange}
        autoCapitalize="none"
        autoCorrect={false}
        autoComplete="username"
        // One more, for an @ in front.
        maxLength={USERNAME_MAX + 1}
        containerStyle={{ marginBottom: space[2] }}
      />
      <View style={{ minHeight: space[1], marginBottom: space[4] }}>
        {nextChange ? <NextChange date={nextChange} /> : <UsernameVerdictLine check={form.check} />}
      </View>
    </>
  );
}

/**
 * Keeps the digits and cuts them to four, so pasting "c. 1998/99" gives "199899" and then "1998".
 * An emptied field means no year, which is allowed. The error shows as soon as the year is not ok,
 * without waiting for a try at saving as the name's does.
 */
function ArrivedField({ form, profile, ref }: FieldProps) {
  const { year, yearOk, address } = form.changes;
  // A newly picked address counts as being in COUNTRY before it is saved. Otherwise the profile's
  // own country is used, and when that is missing or blank the label falls back to "Here since".
  const country = address ? COUNTRY : profile.country?.trim();
  return (
    <>
      <Input
        ref={ref}
        label={country ? `In ${country} since` : 'Here since'}
        placeholder="Year, optional"
        value={form.fields.arrived}
        onChangeText={(text) => form.change({ arrived: text.replace(/\D/g, '').slice(0, 4) })}
        keyboardType="number-pad"
        containerStyle={{ marginBottom: 0 }}
      />
      {!yearOk ? (
        <ErrorText style={{ marginTop: space[2] }}>
          A year between {ARRIVED_FROM} and {form.thisYear}.
        </ErrorText>
      ) : (
        !!year &&
        country && (
          <Text variant="caption" color={colors.textMuted} style={{ marginTop: space[2] }}>
            In {country} since {year}
          </Text>
        )
      )}
    </>
  );
}
