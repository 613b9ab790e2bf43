import { type RefObject, useEffect, useRef, useState } from 'react';
import { Keyboard, type TextInput, View } from 'react-native';
import { AmountWell, FormRow, FormRows, OwesStrip, RowValue, WhatField } from '@/expenses';
import { prettyDate, recentDay } from '@/money/dates';
import { descriptionSuggestions } from '@/money/friend-picker';
import { formatCents } from '@/money/money';
import { roundingLine } from '@/money/rounding';
import { PhotoFillCard, PhotoSourceSheet, PhotoStatus, PhotoViewer } from '@/receipts/parts';
import { Button, Chip, colors, ErrorText, PAGE_PAD, SheetFoot, space } from '@/ui';
import { duration, ms } from '@/ui/base/motion';
import { DatePicker, useToday } from '@/ui/days';
import { joinNames, OwnerFaces } from '@/ui/people';
import type { useReveal } from '@/ui/sheets/use-reveal';
import { summaryOf } from './form-words';
import { MethodSheet } from './method-sheet';
import { ME } from './split-draft';
import type { NewSplitState } from './use-new-split';

const CURRENCY = 'AUD';
const BLURB = 'We’ll read the amount, what it was and the date. You can change anything before you log it.';

type SplitFormStepProps = {
  split: NewSplitState;
  /** The amount is typed first. */
  autoFocus: boolean;
  onPeople: () => void;
  /** Brings a row into view. */
  onReveal: ReturnType<typeof useReveal>['reveal'];
};

/** The bill: how much, what for, and who pays how much of it. */
export function SplitFormStep({ split, autoFocus, onPeople, onReveal }: SplitFormStepProps) {
  const { form, photo, photoUri } = split;
  useFocusOnceShown(form.amountRef, autoFocus);
  return (
    <View style={{ gap: space[4], padding: PAGE_PAD, paddingTop: space[2] }}>
      {photo.state.status === 'failed' && <PhotoStatus state={photo.state} />}
      <Bill split={split} />
      {/* After "Clear" no row is open. */}
      <Rows key={form.key} split={split} onPeople={onPeople} onReveal={onReveal} />
      <WhoOwesWhat split={split} />
      <LogBar split={split} />
      <MethodSheet split={split} />
      <PhotoSourceSheet
        visible={split.sheet === 'photo'}
        onClose={() => split.setSheet(null)}
        blurb={BLURB}
        onUseScreenshot={(shot) => void photo.takeScreenshot(shot)}
        onCamera={() => void photo.pick('camera')}
        onLibrary={() => void photo.pick('library')}
        hasPhoto={photoUri !== null}
        onView={() => void photo.view()}
        onRemove={photo.remove}
      />
      <PhotoViewer visible={photo.viewerOpen} uri={photoUri} onClose={() => photo.setViewerOpen(false)} />
    </View>
  );
}

/** A field can't take the keyboard while the step is still sliding in. */
function useFocusOnceShown(field: RefObject<TextInput | null>, wanted: boolean): void {
  const [focuses] = useState(wanted);
  useEffect(() => {
    if (!focuses) return;
    const timer = setTimeout(() => field.current?.focus(), ms(duration.base));
    return () => clearTimeout(timer);
  }, [focuses, field]);
}

function Bill({ split }: Pick<SplitFormStepProps, 'split'>) {
  const { form, photo, photoUri } = split;
  const { fromPhoto, tried } = form;
  const read = photo.state.status === 'done';

  const describe = (description: string) => {
    photo.noteTyped('description');
    form.change({ description });
    form.setFromPhoto({ ...fromPhoto, description: false });
  };
  return (
    <View style={{ gap: space[3] }}>
      <AmountWell
        inputRef={form.amountRef}
        value={form.total}
        onChangeText={(total) => {
          photo.noteTyped('amount');
          form.change({ total });
          form.setFromPhoto({ ...fromPhoto, total: false });
        }}
        currency={CURRENCY}
        panel={colors.navy}
        tone={colors.accent}
        fromPhoto={fromPhoto.total}
        reading={photo.reading}
        ask={read && !form.total.trim()}
        missing={tried && form.totalCents <= 0}
      />
      <PhotoFillCard
        state={photo.cardState(photoUri)}
        isTrip={false}
        onPress={() => (photoUri ? photo.setViewerOpen(true) : split.setSheet('photo'))}
        onRemove={photo.remove}
      />
      <WhatField
        inputRef={form.descriptionRef}
        value={form.description}
        onChangeText={describe}
        placeholder="What was it? e.g. Dinner at Kiraku"
        maxLength={120}
        tone={colors.accent}
        fromPhoto={fromPhoto.description}
        reading={photo.reading}
        ask={read && !form.description.trim()}
        missing={tried && !form.description.trim()}
      />
      <Suggestions split={split} onPick={describe} />
    </View>
  );
}

/** Earlier bills that begin with what is typed. */
function Suggestions({ split, onPick }: { split: NewSplitState; onPick: (text: string) => void }) {
  const { ledger, me } = split.people;
  const earlier = (ledger?.splits ?? []).filter(({ owner_id }) => owner_id === me);
  const suggestions = descriptionSuggestions(
    earlier.map(({ description }) => description),
    split.form.description,
  );
  if (!suggestions.length) return null;
  return (
    <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: space[2], marginTop: -space[1] }}>
      {suggestions.map((text) => (
        <Chip key={text} label={text} onPress={() => onPick(text)} />
      ))}
    </View>
  );
}

type RowsProps = Pick<SplitFormStepProps, 'split' | 'onPeople' | 'onReveal'>;

function Rows({ split, onPeople, onReveal }: RowsProps) {
  const { form, people, photo } = split;
  const { table, spentOn, result, totalCents } = form;
  const [whenOpen, setWhenOpen] = useState(false);
  const whenRow = useRef<View>(null);
  const wheelOpen = useRef(false);
  const picked = useRef(false);

  const names = joinNames(table.map(people.shortNameOf));
  const day = recentDay(spentOn, useToday()) ?? prettyDate(spentOn);
  const summary = summaryOf(form);
  const problem = totalCents > 0 ? result.problem : null;
  return (
    <FormRows>
      <FormRow
        first
        icon="people-multiple-outline"
        label="With"
        value={<OwnerFaces people={table.map(people.faceOf)} names={names} max={5} />}
        accessibilityValue={names}
        onPress={onPeople}
      />
      <FormRow
        ref={whenRow}
        icon="calendar-outline"
        label="When"
        value={<RowValue>{day}</RowValue>}
        accessibilityValue={day}
        open={whenOpen}
        onPress={() => {
          Keyboard.dismiss();
          setWhenOpen(!whenOpen);
        }}
        onContentLayout={() => onReveal(whenRow)}
      >
        <DatePicker
          label="When"
          value={spentOn}
          onChange={(date) => {
            form.dateChosen.current = true;
            photo.noteTyped('when');
            form.change({ spentOn: date });
            picked.current = wheelOpen.current;
            if (!wheelOpen.current) setWhenOpen(false);
          }}
          onOpenChange={(open) => {
            wheelOpen.current = open;
            if (!open && picked.current) setWhenOpen(false);
            picked.current = false;
          }}
        />
      </FormRow>
      <FormRow
        icon="people-outline"
        label="Split"
        value={
          <RowValue color={problem && !split.waitsForItems ? colors.negative : undefined}>{summary}</RowValue>
        }
        accessibilityValue={problem ? `${summary}, ${problem}` : summary}
        onPress={() => {
          form.amounts.commitTyping();
          setWhenOpen(false);
          split.setSheet('split');
        }}
      />
    </FormRows>
  );
}

function WhoOwesWhat({ split: { form, people } }: { split: NewSplitState }) {
  const { removed, result, totalCents } = form;
  const shares = [...(result.cents ?? [])];
  const ordered = [
    ...shares.filter(([key]) => key !== ME),
    ...(result.cents ? removed.map(({ key, cents }) => [key, cents] as const) : []),
    ...shares.filter(([key]) => key === ME),
  ];
  return (
    <OwesStrip
      people={ordered.map(([key, cents]) => ({
        face: people.faceOf(key),
        label: people.shortNameOf(key),
        cents,
      }))}
      currency={CURRENCY}
      note={result.cover && roundingLine(result.cover, ME, people.shortNameOf, shares.length)}
      empty={totalCents > 0 ? result.problem : 'Type the amount to see who owes what'}
    />
  );
}

function LogBar({ split }: { split: NewSplitState }) {
  const { totalCents, error } = split.form;
  return (
    <SheetFoot>
      {error !== '' && <ErrorText style={{ marginBottom: space[2], textAlign: 'center' }}>{error}</ErrorText>}
      <Button
        title={totalCents > 0 ? `Log ${formatCents(totalCents, CURRENCY)}` : 'Log'}
        icon="log-outline"
        loading={split.saving}
        disabled={totalCents <= 0 || split.waitsForItems}
        onPress={() => void split.save()}
      />
    </SheetFoot>
  );
}
