/*
 * Shows one group of history records: who made it and when, a table of how shares moved, and the
 * changes as sentences. GroupDetail runs the group once through changeLines and once through
 * personBlock, then hands the results down, so the components below it only lay out data and hold
 * no state. The shared context is spread from GroupDetail to People and on to PersonRow, which
 * leaves the amounts to Share and the verdict to Outcome.
 */
import { StyleSheet, View } from 'react-native';
import { youNamer } from '@/money/person-labels';
import { colors, Label, Money, Row, radius, space, Text } from '@/ui';
import { FaceAvatar } from '@/ui/people';
import { changeCount, shortWhen } from '../times';
import { changeLines } from './change-lines';
import { ChangeRow } from './change-row';
import type { HistoryContext, HistoryGroup } from './groups';
import { type PersonBlock, personBlock, type ShareChange } from './person-block';

/** One edit: what it did to each person, and every change in words. */
export function GroupDetail({ group, ...context }: HistoryContext & { group: HistoryGroup }) {
  // The actor can be null while person takes a string, hence the fallback below; person answers
  // for every id, so the header still gets a face.
  const { person, nameOf, viewerId, currency, currentPhoto } = context;
  const labelOf = youNamer(viewerId, nameOf);
  const lines = changeLines(group, { nameOf: labelOf, currency, currentPhoto });
  // Null for a group of the older form, or when its first entry has no before or its last no
  // after. An empty people list means that no share differs. The table is left out in both cases.
  const block = personBlock(group, viewerId);
  const actorId = group.actorId ?? '';
  const actorName = nameOf(actorId);

  // The count in the header is of sentences, not of records, since one record can yield several
  // sentences or none. When there are no sentences, the closing remark is withheld from groups of
  // the older form.
  return (
    <View style={{ gap: space[4] }}>
      <Row style={{ gap: space[2] }}>
        <FaceAvatar face={person(actorId)} size="xs" />
        <View style={{ flex: 1 }}>
          <Text variant="caption" color={colors.textMuted}>
            {`${actorName} · ${shortWhen(group.at)} · ${changeCount(lines.length)}`}
          </Text>
          {group.approvedBy && (
            <Text variant="caption" color={colors.textMuted}>
              {`Asked by ${actorName} · approved by ${nameOf(group.approvedBy)}`}
            </Text>
          )}
        </View>
      </Row>
      {block && block.people.length > 0 && <People block={block} {...context} />}
      {lines.length > 0 ? (
        <View>
          <Label heading text="THE CHANGES" />
          {lines.map((line, index) => (
            <ChangeRow key={line.key} line={line} nameOf={labelOf} first={index === 0} />
          ))}
        </View>
      ) : (
        !group.legacy && (
          <Text variant="caption" color={colors.textMuted}>
            Nothing anyone could see changed.
          </Text>
        )
      )}
    </View>
  );
}

/**
 * The total comes from the two snapshots' amounts and not from adding up the rows, because
 * personBlock drops people whose share stayed the same. With 500 → 700, 300 → 100 and 200 → 200
 * two rows show, and the total reads 1000, unchanged.
 */
function People({ block: { people, total }, ...context }: HistoryContext & { block: PersonBlock }) {
  const { currency } = context;
  return (
    <View>
      <Label heading text="WHAT CHANGED FOR EACH PERSON" />
      <View
        style={{ borderWidth: 1, borderColor: colors.border, borderRadius: radius.md, overflow: 'hidden' }}
      >
        {people.map((change) => (
          <PersonRow key={change.userId} change={change} {...context} />
        ))}
        <Row
          style={{
            justifyContent: 'space-between',
            gap: space[3],
            padding: space[3],
            borderTopWidth: StyleSheet.hairlineWidth,
            borderTopColor: colors.borderStrong,
          }}
        >
          <Text variant="caption">Total</Text>
          {total.from === total.to ? (
            <Text variant="caption" color={colors.textMuted}>
              <Money cents={total.to} currency={currency} variant="caption" /> · unchanged
            </Text>
          ) : (
            <Text variant="caption" color={colors.textMuted}>
              <Money cents={total.from} currency={currency} variant="caption" color={colors.textMuted} />
              {' → '}
              <Money cents={total.to} currency={currency} variant="caption" />
            </Text>
          )}
        </Row>
      </View>
    </View>
  );
}

type PersonRowProps = HistoryContext & { change: ShareChange };

/**
 * The row is one element to a screen reader, which hears the label set here. The wash behind it
 * marks the viewer's own row only.
 */
function PersonRow({ change, person, nameOf, viewerId, currency, isTrip }: PersonRowProps) {
  const { userId, from, to } = change;
  const face = person(userId);
  const isViewer = userId === viewerId;
  // Null means no share at all, which differs from a share of 0: null → 5000 is added, 100 → null
  // is removed, and 0 → 500 is a changed share. Both being null can't occur, as personBlock keeps
  // only rows whose two sides differ.
  const outcome = from === null ? 'added' : to === null ? 'removed' : 'share changed';
  const tint = isTrip ? colors.tripWash : colors.accentWash;
  return (
    <Row
      accessible
      aria-label={`${isViewer ? 'You' : face.name}: ${outcome}`}
      style={{ gap: space[3], padding: space[3], backgroundColor: isViewer ? tint : undefined }}
    >
      <FaceAvatar face={face} />
      <View style={{ flex: 1 }}>
        <Text variant="bodyStrong" numberOfLines={1}>
          {isViewer ? 'You' : nameOf(userId)}
        </Text>
        <Row style={{ flexWrap: 'wrap', columnGap: space[2] }}>
          <Share cents={from} currency={currency} old />
          <Share cents={to} currency={currency} />
        </Row>
      </View>
      <View style={{ minWidth: 64, alignItems: 'flex-end' }}>
        <Outcome change={change} currency={currency} isViewer={isViewer} />
      </View>
    </Row>
  );
}

/**
 * A dash stands for having no share, so that it can't be mistaken for a share of zero, which is
 * printed as money.
 */
function Share({ cents, currency, old = false }: { cents: number | null; currency: string; old?: boolean }) {
  if (cents === null) {
    return (
      <Text variant="caption" color={colors.textMuted}>
        —
      </Text>
    );
  }
  return old ? (
    <Money
      cents={cents}
      currency={currency}
      variant="caption"
      color={colors.textMuted}
      style={{ textDecorationLine: 'line-through' }}
    />
  ) : (
    <Money cents={cents} currency={currency} variant="bodyStrong" />
  );
}

type OutcomeProps = { change: ShareChange; currency: string; isViewer: boolean };

/**
 * Someone who joined or left gets a word instead of a figure, as their delta would only repeat the
 * whole share.
 */
function Outcome({ change: { from, to, delta }, currency, isViewer }: OutcomeProps) {
  if (from === null || to === null) {
    return (
      <Text variant="caption" color={colors.textMuted}>
        {from === null ? 'Added' : 'Removed'}
      </Text>
    );
  }
  // With both sides present, delta is never 0 here, because personBlock has filtered out equal
  // shares; whatever isn't less is therefore more. 100 → 50 gives -50, shown as a down arrow and
  // 50 cents, the arrow carrying the sign.
  const less = delta < 0;
  // A smaller share is good news for the person who bears it, so the viewer's decrease takes the
  // positive colour. Other people's changes stay neutral.
  const color = !isViewer ? colors.textMuted : less ? colors.positive : colors.negative;
  return (
    <Text variant="caption" color={color} numberOfLines={1}>
      {less ? '↓' : '↑'} <Money cents={Math.abs(delta)} currency={currency} variant="caption" color={color} />
    </Text>
  );
}
