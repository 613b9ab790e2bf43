/*
 * Leads through three steps that build one roster draft and then saves it. The draft lives in the
 * editor's state: the first two steps are given it and hand back a whole new one through `change`,
 * and the last only shows it. Moving on is possible once the present step has what it needs.
 * Pressing the button on the last step turns the draft into a `NewRosterInput`, sends it off and
 * closes the sheet.
 */
import { useRef, useState } from 'react';
import { type ScrollView, View } from 'react-native';
import { isFeatureOn } from '@/core/flags/house-features';
import { memberPhoto } from '@/core/groups/member-faces';
import { housemateName, peopleOf } from '@/core/groups/people';
import { failureWords } from '@/core/problems';
import { useActiveMembers, useSession } from '@/core/session/session-provider';
import { todayStr } from '@/money/dates';
import { NotFoundSheet } from '@/shell/fallback/not-found';
import { SentBack } from '@/shell/fallback/parked';
import { useLeave } from '@/shell/navigation/leave';
import {
  Button,
  colors,
  iconSize,
  PAGE_PAD,
  Row,
  SHEET_HEADER_TOP,
  SheetFoot,
  SheetScroll,
  space,
  Text,
} from '@/ui';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';
import { ChoreStep } from './chore-step';
import { EMPTY_DRAFT, hasPeople, type RosterDraft, rosterInput } from './new-roster-rules';
import { PeopleStep } from './people-step';
import { PreviewStep } from './preview-step';
import { createRoster } from './roster-data';

/**
 * The index is the step number used throughout the editor, so the entries must keep the order of
 * the `ready` conditions and of the step components. `next` is the label of the button that leaves
 * the step.
 */
const STEPS = [
  { title: 'New roster', next: 'Choose people' },
  { title: 'Choose people', next: 'Preview roster' },
  { title: 'Preview', next: 'Create roster' },
] as const;
const LAST = STEPS.length - 1;

/** Makes a roster: the chore, its people, and a look at how it begins. */
export function NewRoster() {
  const { house } = useSession();
  // The house is settled out here, so that the editor can count on an id and its draft starts only
  // once there is one. The feature check needs the house too, hence this order.
  if (!house) return <NotFoundSheet title={STEPS[0].title} />;
  if (!isFeatureOn(house, 'rosters')) return <SentBack />;
  return <Editor houseId={house.id} />;
}

function Editor({ houseId }: { houseId: string }) {
  const close = useLeave('/roster');
  const members = useActiveMembers();
  const [step, setStep] = useState(0);
  // Kept above the steps, so that going back and forth loses nothing, even though each step is
  // unmounted when it is left.
  const [draft, setDraft] = useState(EMPTY_DRAFT);
  const [saving, setSaving] = useState(false);
  const [error, setError] = useState('');
  const page = useRef<ScrollView>(null);
  // The same day goes to the preview and into the saved anchor, so both begin from one date.
  const today = todayStr();
  const firstNameOf = peopleOf(members, 'Housemate').nameOf;
  const people = members.map((member) => ({
    id: member.user_id,
    name: housemateName(member),
    avatarUrl: memberPhoto(member),
  }));

  function change(next: RosterDraft): void {
    setDraft(next);
    // Compared with the draft of this render, the one before the change. Only a new name or icon
    // clears the error here; toggling people or days leaves it.
    if (next.name !== draft.name || next.icon !== draft.icon) setError('');
  }

  function goTo(next: number): void {
    setError('');
    setStep(next);
    // The steps share one scroll view, which would keep the offset of the step before. Waiting a
    // frame lets the new step be drawn first.
    requestAnimationFrame(() => page.current?.scrollTo({ y: 0, animated: false }));
  }

  // Closes only after the roster has been created. If that fails, the sheet stays open with the
  // draft untouched, so the same button can try again; `finally` ends the loading state either
  // way.
  async function save(): Promise<void> {
    setSaving(true);
    setError('');
    try {
      await createRoster(rosterInput(draft, houseId, today));
      close();
    } catch (thrown) {
      setError(failureWords(thrown, 'Couldn’t save the roster. Try again.'));
    } finally {
      setSaving(false);
    }
  }

  // One condition for each step, picked by its number. A name of blanks alone trims to '' and
  // holds step 0 back; step 1 needs a person in the turn order, or a day given to somebody,
  // depending on the mode; the preview asks for nothing more.
  const ready = [draft.name.trim() !== '', hasPeople(draft), true][step];
  return (
    <View style={{ flex: 1, backgroundColor: colors.bg }}>
      <Header step={step} onBack={() => (step ? goTo(step - 1) : close())} />
      <SheetScroll ref={page} contentContainerStyle={{ padding: PAGE_PAD }}>
        {step === 0 && <ChoreStep draft={draft} onChange={change} />}
        {step === 1 && (
          <PeopleStep draft={draft} people={people} firstNameOf={firstNameOf} onChange={change} />
        )}
        {step === LAST && (
          <PreviewStep draft={draft} people={people} firstNameOf={firstNameOf} today={today} />
        )}
        <SheetFoot>
          {error !== '' && (
            <Text role="alert" color={colors.negative} style={{ textAlign: 'center', padding: space[3] }}>
              {error}
            </Text>
          )}
          <Button
            title={STEPS[step]?.next ?? ''}
            disabled={!ready}
            loading={saving}
            onPress={() => (step === LAST ? void save() : goTo(step + 1))}
          />
        </SheetFoot>
      </SheetScroll>
    </View>
  );
}

/**
 * Bars up to and including the present step are coloured, so step 1 shows two of three. The empty
 * view as wide as the icon balances the row and keeps the title in the middle.
 */
function Header({ step, onBack }: { step: number; onBack: () => void }) {
  return (
    <View style={{ paddingTop: SHEET_HEADER_TOP, paddingHorizontal: PAGE_PAD, gap: space[3] }}>
      <Row style={{ justifyContent: 'space-between' }}>
        <Press label={step ? 'Previous step' : 'Close'} onPress={onBack} reach={12}>
          <Icon name={step ? 'arrow-back' : 'chevron-down'} size={iconSize.lg} color={colors.text} />
        </Press>
        <Text variant="title3" accessibilityRole="header">
          {STEPS[step]?.title}
        </Text>
        <View style={{ width: iconSize.lg }} />
      </Row>
      <Row aria-hidden style={{ gap: space[1] }}>
        {STEPS.map(({ title }, place) => (
          <View
            key={title}
            style={{
              flex: 1,
              height: 4,
              borderRadius: 2,
              backgroundColor: place <= step ? colors.accent : colors.hairline,
            }}
          />
        ))}
      </Row>
    </View>
  );
}
