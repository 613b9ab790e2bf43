import { type ReactNode, useRef, useState } from 'react';
import { Keyboard, type TextInput } from 'react-native';
import { formatAddress, type PickedAddress } from '@/core/address';
import { settleWithin } from '@/core/settle-within';
import { type afterProfile, useFlow } from '@/first-run/flow';
import { Enter, FieldLabel, GLYPH, Heading, Sub } from '@/first-run/setup-chrome';
import { Cta, FAINT, Glyph24, MARIGOLD, MUTED, T } from '@/first-run/story-kit';
import { hapticSuccess } from '@/platform/haptics';
import { showProblem } from '@/shell/alerts';
import { Held } from '@/ui/base/held';
import { AddressSheet } from '../address/address-sheet';
import { StepPage } from '../step-page';
import { FieldButton } from './field-button';
import { NameField, UsernameField } from './name-fields';
import { Note } from './note';
import { PhotoRow } from './photo-row';
import { saveProfile } from './save-profile';
import { useProfileStep } from './use-profile-step';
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
    Keyboard.dismiss();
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
        {/* What is changed while it is being saved would be lost. */}
        <Held held={saving} inScroll>
          <Heading>Your profile.</Heading>
          <Sub>{trip?.sub ?? 'Housemates see your photo, name and username.'}</Sub>
          <Block order={0}>
            <PhotoRow form={form} />
          </Block>
          <Block order={1}>
            <NameField form={form} onNext={() => usernameField.current?.focus()} />
          </Block>
          <Block order={2}>
            <UsernameField form={form} inputRef={usernameField} />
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
        </Held>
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
