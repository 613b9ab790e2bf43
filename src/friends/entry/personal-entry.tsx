import { Image } from 'expo-image';
import { type ReactNode, useRef } from 'react';
import { type ScrollView, View } from 'react-native';
import { useSession } from '@/core/session/session-provider';
import { descriptionSuggestions } from '@/money/friend-picker';
import { IOU_DIRECTIONS } from '@/money/iou';
import { ENTRY_METHODS } from '@/money/ledger-rows';
import { formatCents } from '@/money/money';
import { sentence } from '@/money/text';
import { goBackOr } from '@/shell/navigation/leave';
import {
  Button,
  Chip,
  colors,
  EmptyState,
  Group,
  Input,
  ListRow,
  OfflineNotice,
  PAGE_PAD,
  Row,
  radius,
  SheetFoot,
  SheetScroll,
  SheetTop,
  space,
  Text,
} from '@/ui';
import { Held } from '@/ui/base/held';
import { Press } from '@/ui/controls/press';
import { SlideCommit } from '@/ui/controls/slide';
import { DatePicker } from '@/ui/days';
import { SkeletonRows } from '@/ui/skeletons';
import { DraftRestored } from '@/ui/states';
import { AmountField } from './amount-field';
import { SettleAmount } from './settle-amount';
import { type EntryParams, type PersonalEntry, usePersonalEntry } from './use-personal-entry';
import { WhoStep } from './who-step';

/** The sheet on which an IOU is logged, or a payment that settles one. */
export function PersonalEntryScreen(params: EntryParams) {
  const { session } = useSession();
  return session && <EntrySheet userId={session.user.id} params={params} />;
}

function EntrySheet({ userId, params }: { userId: string; params: EntryParams }) {
  const entry = usePersonalEntry(userId, params);
  const { step, setStep, mode, form, first } = entry;
  const choosing = step === 'who';
  const scroller = useRef<ScrollView>(null);
  const goTo = (next: typeof step) => {
    setStep(next);
    scroller.current?.scrollTo({ y: 0, animated: false });
  };
  const formTitle = mode === 'settle' ? `Settle with ${first}` : 'Log an IOU';
  return (
    <View style={{ flex: 1, backgroundColor: colors.bg }}>
      <SheetTop
        title={choosing ? 'Log an IOU with' : formTitle}
        onClose={() => goBackOr('/friends')}
        flow={{ onBack: choosing || params.friend ? undefined : () => goTo('who') }}
      />
      <SheetScroll ref={scroller} keyboardDismissMode="on-drag" showsVerticalScrollIndicator={false}>
        {entry.people.error && (mode === 'settle' || (choosing && entry.people.unknown)) ? (
          <OfflineNotice
            error={entry.people.error}
            onRetry={entry.people.reload}
            style={{ margin: PAGE_PAD }}
          />
        ) : choosing && entry.people.unknown ? (
          <SkeletonRows count={3} style={{ padding: PAGE_PAD, paddingTop: space[2] }} />
        ) : choosing ? (
          <WhoStep
            userId={userId}
            people={entry.people}
            selected={form.friendId}
            onSelect={(friendId) => entry.change({ friendId })}
            onNext={() => goTo('form')}
          />
        ) : entry.square ? (
          <EmptyState
            ghost="balance"
            badge="✓"
            title="You’re all square"
            hint={sentence(`There’s nothing to settle with ${first}`)}
          />
        ) : (
          <>
            <Held held={entry.saving} inScroll>
              <Form entry={entry} />
            </Held>
            <CommitBar entry={entry} />
          </>
        )}
      </SheetScroll>
    </View>
  );
}

function Form({ entry }: { entry: PersonalEntry }) {
  const { mode, form, change } = entry;
  return (
    <View style={{ gap: space[5], padding: PAGE_PAD, paddingTop: space[2] }}>
      {entry.restored && <DraftRestored onClear={entry.clearDraft} />}
      {mode === 'settle' ? <SettleAmount entry={entry} /> : <IouAmount entry={entry} />}
      <Group title="With" style={{ marginBottom: 0 }}>
        <Person entry={entry} />
      </Group>
      <Note entry={entry} />
      <Field label="How">
        <Chips>
          {ENTRY_METHODS.map(({ key, label, icon }) => (
            <Chip
              key={key}
              label={label}
              icon={icon}
              selected={form.method === key}
              onPress={() => change({ method: form.method === key ? null : key })}
            />
          ))}
        </Chips>
      </Field>
      <DatePicker label="When" value={form.date} onChange={(date) => change({ date })} />
      {mode === 'settle' && (
        <Field label="Proof (optional)">
          <Proof entry={entry} />
        </Field>
      )}
    </View>
  );
}

const IouAmount = ({ entry: { form, change, restored } }: { entry: PersonalEntry }) => (
  <View style={{ alignItems: 'center', gap: space[4] }}>
    <Chips>
      {IOU_DIRECTIONS.map(({ key, label }) => (
        <Chip
          key={key}
          label={label}
          selected={form.direction === key}
          onPress={() => change({ direction: key })}
        />
      ))}
    </Chips>
    <AmountField
      value={form.amount}
      onChangeText={(amount) => change({ amount })}
      color={form.direction === 'out' ? colors.positive : colors.negative}
      autoFocus={!restored}
    />
  </View>
);

function Person({ entry: { person, name, form, mode, setStep } }: { entry: PersonalEntry }) {
  return (
    <ListRow
      title={name ?? 'Pick who it’s with'}
      caption={person?.caption}
      avatar={{
        id: form.friendId ?? 'someone',
        name: name ?? 'Someone',
        imageUrl: person?.imageUrl,
        initials: person?.initials,
      }}
      onPress={mode === 'iou' ? () => setStep('who') : undefined}
      first
    />
  );
}

function Note({ entry: { form, change, mode, people } }: { entry: PersonalEntry }) {
  const suggestions = descriptionSuggestions(people.notes, form.note);
  return (
    <View style={{ gap: space[2] }}>
      <Input
        label="What was it for"
        placeholder={mode === 'iou' ? 'Dinner, the taxi, rent…' : 'Optional'}
        value={form.note}
        onChangeText={(note) => change({ note })}
        maxLength={140}
        returnKeyType="done"
        containerStyle={{ marginBottom: 0 }}
      />
      {suggestions.length > 0 && (
        <Chips>
          {suggestions.map((note) => (
            <Chip key={note} label={note} onPress={() => change({ note })} />
          ))}
        </Chips>
      )}
    </View>
  );
}

function Proof({ entry: { form, change, attaching, attachProof } }: { entry: PersonalEntry }) {
  if (!form.photo) {
    return (
      <Button
        title={attaching ? 'Attaching…' : 'Attach a screenshot'}
        icon="image-outline"
        variant="secondary"
        loading={attaching}
        onPress={attachProof}
      />
    );
  }
  return (
    <Row style={{ gap: space[4] }}>
      <Image
        source={{ uri: form.photo.uri }}
        accessibilityLabel="Payment screenshot"
        style={{ width: 64, height: 64, borderRadius: radius.sm }}
      />
      <Press label="Remove the screenshot" onPress={() => change({ photo: null })} reach={space[3]}>
        <Text variant="captionMedium" color={colors.negative}>
          Remove
        </Text>
      </Press>
    </Row>
  );
}

function CommitBar({ entry }: { entry: PersonalEntry }) {
  const { cents } = entry.entry;
  const verb = entry.mode === 'settle' ? 'Slide to record' : 'Slide to log';
  return (
    <SheetFoot>
      <SlideCommit
        label={cents > 0 ? `${verb} ${formatCents(cents)}` : verb}
        onCommit={entry.save}
        disabled={!entry.canSave}
        loading={entry.saving}
      />
      {entry.hint && (
        <Text
          variant="caption"
          color={colors.textMuted}
          aria-live="polite"
          style={{ marginTop: space[2], textAlign: 'center' }}
        >
          {entry.hint}
        </Text>
      )}
    </SheetFoot>
  );
}

const Field = ({ label, children }: { label: string; children: ReactNode }) => (
  <View style={{ gap: space[2] }}>
    <Text variant="micro" color={colors.textMuted}>
      {label}
    </Text>
    {children}
  </View>
);

const Chips = ({ children }: { children: ReactNode }) => (
  <Row style={{ flexWrap: 'wrap', gap: space[2] }}>{children}</Row>
);
