/*
 * Draws the sheet for choosing how an expense is split: a chip for each method on offer, that
 * method's hint, its editor and a footer. It holds no state itself. Choices and computed cents
 * come in through the props, and taps go out through callbacks, so a new figure shows once the
 * caller renders again with it. The whole props object is handed on to the editor and the footer,
 * which take what they need. Done just calls onClose, so nothing is applied or undone here at that
 * point.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { formatCents } from '@/money/money';
import { type Cover, centsWord, roundingOf } from '@/money/rounding';
import { METHOD_LABELS, type SplitMethod } from '@/money/split-words';
import { Button, Chip, colors, pressedOpacity, Sheet, space, Text } from '@/ui';
import { nameLines } from '@/ui/base/font-scale';
import { Press } from '@/ui/controls/press';
import { ListCard, PersonLine, type SplitPerson, Stepper, TickBox } from '@/ui/form';
import type { IconName } from '@/ui/icons/icon';
import { AmountRows, AmountsLeft } from './amount-rows';
import type { SplitAmounts } from './use-split-amounts';

/**
 * Typed by SplitMethod, so a new method doesn't compile until it has an icon and a hint here. It
 * also needs a case in Editor to show anything below the hint.
 */
const METHODS: Readonly<Record<SplitMethod, { icon: IconName; hint: string }>> = {
  equal: {
    icon: 'people-outline',
    hint: 'Everyone ticked pays the same. Untick anyone who’s not in this one.',
  },
  shares: {
    icon: 'pie-chart-outline',
    hint: 'Give someone 2 shares if they’re paying for two, like when a partner stays over. 0 takes them out.',
  },
  amounts: {
    icon: 'cash-outline',
    hint: 'Slide or tap an amount. Lock someone to keep theirs. $0 takes them out.',
  },
  items: {
    icon: 'receipt-outline',
    hint: 'Pull out the things only some people had. Everything else is shared.',
  },
  days: { icon: 'calendar-outline', hint: 'For bills. Everyone pays for the days they were home.' },
};

type ExpenseSplitSheetProps = {
  visible: boolean;
  onClose: () => void;
  totalCents: number;
  currency: string;
  methods: readonly SplitMethod[];
  method: SplitMethod;
  onMethod: (method: SplitMethod) => void;
  people: readonly SplitPerson[];
  /** Everybody's part as things stand. */
  cents: ReadonlyMap<string, number> | null;
  payerId: string;
  cover: Cover | null;
  /** Who is not ticked. */
  outIds: readonly string[];
  onToggle: (userId: string) => void;
  /**
   * May lack people: ShareList counts a missing id as one share.
   */
  weights: Readonly<Record<string, number>>;
  maxWeight: number;
  onStep: (userId: string, step: -1 | 1) => void;
  amounts: SplitAmounts;
  /**
   * Read by the footer for the amounts method alone, where anything but 0 under a positive total
   * replaces the usual line with what is left and a reset.
   */
  leftCents: number;
  itemsBody: ReactNode;
  daysBody?: ReactNode;
  ready: boolean;
  problem: string | null;
  detail: string | null;
  /** What people who have left keep. */
  keptLine?: string | null;
};

/** Where a member decides who pays how much of an expense. */
export function ExpenseSplitSheet(props: ExpenseSplitSheetProps) {
  const { visible, onClose, totalCents, currency, methods, method, onMethod } = props;
  return (
    <Sheet
      size="medium"
      visible={visible}
      onClose={onClose}
      title={`Split ${formatCents(totalCents, currency)}`}
      footer={<Footer {...props} />}
    >
      <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: space[2] }}>
        {methods.map((key) => (
          <Chip
            key={key}
            label={METHOD_LABELS[key]}
            icon={METHODS[key].icon}
            selected={key === method}
            onPress={() => onMethod(key)}
          />
        ))}
      </View>
      <Text variant="caption" color={colors.textMuted} style={{ marginTop: space[3] }}>
        {METHODS[method].hint}
      </Text>
      {props.keptLine && (
        <Text variant="captionMedium" style={{ marginTop: space[2] }}>
          {props.keptLine}.
        </Text>
      )}
      <Editor {...props} />
    </Sheet>
  );
}

function Editor(props: ExpenseSplitSheetProps) {
  // Switching methods swaps the component, so React drops any local state the old editor had.
  // Choices outlast that because they live with the caller, and the bodies for items and days are
  // built there too.
  switch (props.method) {
    case 'equal':
      return <TickList {...props} />;
    case 'shares':
      return <ShareList {...props} />;
    case 'amounts':
      return <AmountList {...props} />;
    case 'items':
      return props.itemsBody;
    case 'days':
      return props.daysBody;
  }
}

function TickList({ people, cents, payerId, cover, outIds, onToggle, currency }: ExpenseSplitSheetProps) {
  return (
    <ListCard>
      {people.map((person, index) => {
        const { id, label } = person.face;
        const ticked = !outIds.includes(id);
        // An unticked person gets undefined even if cents still has a part for them, so their row
        // shows the dash. A ticked person with exactly 0 gets a formatted zero, and a dash only
        // while there is no split or no entry for them.
        const own = ticked ? cents?.get(id) : undefined;
        const amount = own === undefined ? null : formatCents(own, currency);
        // False and null parts drop out before the join: a payer who also covers a cent reads
        // "Paid · covers 1¢ rounding", and a ticked person with neither has an empty caption.
        const caption = ticked
          ? [id === payerId && 'Paid', coverText(cover, id)].filter(Boolean).join(' · ')
          : 'Not in this one';
        return (
          <Press
            key={id}
            role="checkbox"
            selected={ticked}
            label={[label || person.label, amount].filter(Boolean).join(', ')}
            onPress={() => onToggle(id)}
            style={styles.insideCard}
            pressedStyle={{ opacity: pressedOpacity }}
          >
            <PersonLine
              person={person}
              first={index === 0}
              dim={!ticked}
              caption={caption}
              lead={<TickBox checked={ticked} edge={colors.borderStrong} />}
            >
              <Text variant="bodyStrong" tabular color={amount ? colors.text : colors.textFaint}>
                {amount ?? '—'}
              </Text>
            </PersonLine>
          </Press>
        );
      })}
    </ListCard>
  );
}

function ShareList({ people, cents, cover, weights, maxWeight, onStep, currency }: ExpenseSplitSheetProps) {
  // The same default as weightOf in share-weights, so the stepper shows the number that the
  // division uses. With weights { a: 2, c: 0 }, b stands at 1.
  const weightOf = ({ face }: SplitPerson) => weights[face.id] ?? 1;
  // Needed for the minus button: the last person in can go down to 1 but not to 0. With a at 1 and
  // everybody else at 0, peopleIn is 1 and a's minus is off; with a at 2 it still works.
  const peopleIn = people.filter((person) => weightOf(person) > 0).length;
  return (
    <ListCard>
      {people.map((person, index) => {
        const { id } = person.face;
        const weight = weightOf(person);
        const who = person.label === 'You' ? 'you' : person.label;
        const amount = formatCents(cents?.get(id) ?? 0, currency);
        return (
          <PersonLine
            key={id}
            person={person}
            first={index === 0}
            dim={weight === 0}
            caption={
              weight === 0 ? 'Out of this one' : [amount, coverText(cover, id)].filter(Boolean).join(' · ')
            }
          >
            <Stepper
              value={weight}
              canLess={weight > 1 || (weight === 1 && peopleIn > 1)}
              canMore={weight < maxWeight}
              lessLabel={`Fewer shares for ${who}`}
              moreLabel={`More shares for ${who}`}
              onStep={(step) => onStep(id, step)}
            />
          </PersonLine>
        );
      })}
    </ListCard>
  );
}

function AmountList({ people, totalCents, currency, amounts }: ExpenseSplitSheetProps) {
  // At zero or below there is nothing to share out, so a hint stands in for the rows. Footer tests
  // the total too, and shows no amount left over in this case.
  if (totalCents <= 0) {
    return (
      <Text variant="caption" color={colors.textMuted} style={{ marginTop: space[4] }}>
        Type the amount first, then slide.
      </Text>
    );
  }
  // The rows go by position as well as by key: drag and toggleLock take an index, so people has to
  // be in the same order as amounts.cents and amounts.locked.
  return (
    <AmountRows
      people={people.map(({ face, label }) => ({
        key: face.id,
        name: label,
        imageUrl: face.imageUrl,
        initials: face.initials,
      }))}
      cents={amounts.cents}
      locked={amounts.locked}
      totalCents={totalCents}
      typing={amounts.typing}
      onType={amounts.type}
      onCommitTyping={amounts.commitTyping}
      onStartTyping={amounts.startTyping}
      onToggleLock={amounts.toggleLock}
      onDrag={amounts.drag}
      currency={currency}
    />
  );
}

function Footer({
  method,
  totalCents,
  leftCents,
  amounts,
  currency,
  ready,
  problem,
  detail,
  onClose,
}: ExpenseSplitSheetProps) {
  // A total of zero can be ready without a problem, as with somebody ticked and no amount typed.
  // Then the text is null and the line stays empty at its minimum height, while Done still works.
  const addsUp = ready && totalCents > 0;
  return (
    <>
      {method === 'amounts' && totalCents > 0 && leftCents !== 0 ? (
        <AmountsLeft left={leftCents} onReset={amounts.reset} currency={currency} />
      ) : (
        <View style={styles.footerLine}>
          <Text
            variant="captionMedium"
            color={addsUp ? colors.positive : colors.negative}
            aria-live="polite"
            style={{ flexShrink: 1 }}
          >
            {addsUp ? `Adds up to ${formatCents(totalCents, currency)}` : problem}
          </Text>
          {detail ? (
            <Text
              variant="caption"
              color={colors.textMuted}
              numberOfLines={nameLines(2)}
              style={{ flexShrink: 1 }}
            >
              {detail}
            </Text>
          ) : null}
        </View>
      )}
      <Button title="Done" onPress={onClose} disabled={!ready} />
    </>
  );
}

/** "covers 1¢ rounding" */
export function coverText(cover: Cover | null, userId: string): string | null {
  // Zero becomes null, so the captions can filter it out along with their other empty parts.
  const cents = roundingOf(cover, userId);
  return cents > 0 ? `covers ${centsWord(cents)} rounding` : null;
}

const styles = StyleSheet.create({
  // The card's rounded corners would cut off a focus ring.
  insideCard: { outlineOffset: -2 },
  footerLine: {
    flexDirection: 'row',
    // A long name or large letters leave no room for both texts side by side.
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'space-between',
    columnGap: space[3],
    minHeight: 24,
    marginBottom: space[3],
  },
});
