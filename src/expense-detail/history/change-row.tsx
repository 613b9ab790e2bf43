/*
 * Draws one line of an expense's history: an icon for the field, the sentence, its time and
 * whatever the line carries besides. People, owners, photos and note are optional parts, each
 * drawn only if the line has it. The row decides nothing about the change itself; it takes the
 * finished ChangeLine and needs `nameOf` just for the names in the tags.
 */
import { StyleSheet, View } from 'react-native';
import type { NameOf } from '@/money/person-labels';
import { colors, iconSize, Row, radius, space, Text } from '@/ui';
import { Icon, type IconName } from '@/ui/icons/icon';
import { historyTime } from '../times';
import type { ChangeLine, PhotoPair } from './change-lines';
import { PhotoCompare } from './photo-compare';

/**
 * Looked up by the field of a change. A field that isn't listed gets the general edit icon, so a
 * new kind of change still draws.
 */
const ICONS: Readonly<Record<string, IconName>> = {
  amount: 'cash-outline',
  payer: 'person-circle-outline',
  participants: 'people-outline',
  shares: 'people-outline',
  split_mode: 'people-outline',
  item_owner: 'swap-horizontal-outline',
  item_units: 'swap-horizontal-outline',
  item_added: 'add-circle-outline',
  item_removed: 'remove-outline',
  item_price: 'receipt-outline',
  billing_period: 'calendar-outline',
  resplit: 'calendar-outline',
  description: 'pencil-outline',
  vendor: 'cart-outline',
  date: 'calendar-outline',
  category: 'document-text-outline',
  photo: 'image-outline',
};

/**
 * `first` leaves out the line above the row, which otherwise parts it from the one before.
 */
type ChangeRowProps = { line: ChangeLine; nameOf: NameOf; first: boolean };

/** One changed field in words. */
export function ChangeRow({ line, nameOf, first }: ChangeRowProps) {
  // The field travels inside the key: "42:amount:0" gives "amount". This holds only while row ids
  // have no colon in them and the key keeps its order.
  const field = line.key.split(':')[1] ?? '';
  return (
    <View
      style={{
        flexDirection: 'row',
        gap: space[3],
        paddingVertical: space[3],
        borderTopWidth: first ? 0 : StyleSheet.hairlineWidth,
        borderTopColor: colors.border,
      }}
    >
      <View
        style={{
          width: 32,
          height: 32,
          borderRadius: radius.full,
          alignItems: 'center',
          justifyContent: 'center',
          backgroundColor: colors.sunk,
        }}
      >
        <Icon name={ICONS[field] ?? 'create-outline'} size={iconSize.sm} color={colors.text} />
      </View>
      <View style={{ flex: 1, gap: space[1] }}>
        <Text variant="bodyStrong">{line.text}</Text>
        <Text variant="caption" color={colors.textFaint}>
          {historyTime(line.at)}
          {line.photo && hasPhoto(line.photo) && ' · tap to compare'}
        </Text>
        {line.people && <Sharers people={line.people} nameOf={nameOf} />}
        {line.moved && <Owners moved={line.moved} nameOf={nameOf} />}
        {line.photo && <PhotoCompare pair={line.photo} />}
        {line.note && (
          <Text variant="caption" color={colors.textMuted}>
            {line.note}
          </Text>
        )}
      </View>
    </View>
  );
}

/**
 * True if at least one side can still be looked at, which is when the caption offers to compare. A
 * replaced photo whose old file is gone still counts through its new one.
 */
const hasPhoto = ({ before, after, beforeGone, afterGone }: PhotoPair) =>
  (before !== null && !beforeGone) || (after !== null && !afterGone);

/**
 * User ids serve as keys, so each person may stand here once. participantSentences sees to that:
 * it drops repeats, and those removed are by definition not among those present.
 */
function Sharers({ people, nameOf }: { people: NonNullable<ChangeLine['people']>; nameOf: NameOf }) {
  return (
    <Row style={{ flexWrap: 'wrap', gap: space[1] }}>
      {people.map(({ userId, state }) => (
        <Tag key={userId} look={state}>
          {state === 'added' ? `+ ${nameOf(userId)}` : nameOf(userId)}
        </Tag>
      ))}
    </Row>
  );
}

function Owners({
  moved: { from, to },
  nameOf,
}: {
  moved: NonNullable<ChangeLine['moved']>;
  nameOf: NameOf;
}) {
  // An empty list joins to an empty string and so reads "Shared". A line that goes from everybody
  // to Ben shows "Shared" struck through, then Ben.
  const names = (ids: string[]) => ids.map(nameOf).join(', ') || 'Shared';
  return (
    <Row style={{ flexWrap: 'wrap', gap: space[1] }}>
      <Tag look="removed">{names(from)}</Tag>
      <Tag look="chosen">{names(to)}</Tag>
    </Row>
  );
}

/**
 * Each look has an edge, mostly in the colour of its fill, so tags keep one size whether or not
 * the border is seen.
 */
const LOOKS = {
  added: { ink: colors.positive, fill: colors.positiveWash, edge: colors.positiveWash },
  kept: { ink: colors.text, fill: colors.sunk, edge: colors.sunk },
  removed: { ink: colors.textMuted, fill: colors.sunk, edge: colors.sunk },
  chosen: { ink: colors.text, fill: colors.selectionWash, edge: colors.text },
};

function Tag({ look, children }: { look: keyof typeof LOOKS; children: string }) {
  // "kept" and "removed" have the same fill, so the line through the text, not colour alone, tells
  // them apart.
  const { ink, fill, edge } = LOOKS[look];
  return (
    <View
      style={{
        paddingHorizontal: space[2],
        paddingVertical: 2,
        borderRadius: radius.full,
        borderWidth: 1,
        borderColor: edge,
        backgroundColor: fill,
      }}
    >
      <Text
        variant="caption"
        color={ink}
        style={look === 'removed' && { textDecorationLine: 'line-through' }}
      >
        {children}
      </Text>
    </View>
  );
}
