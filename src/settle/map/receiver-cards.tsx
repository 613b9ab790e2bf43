/*
 * Lists the same payments as the map, grouped by receiver. Each card shows the receiver with their
 * total, then the payers with their shares. One decision, `stacked`, sets the arrangement of all
 * cards together, so that a list never mixes the two forms.
 */
import { StyleSheet, View } from 'react-native';
import { Avatar, colors, Money, Row, radius, space, Text } from '@/ui';
import { shortNameLines, useLargeLetters } from '@/ui/base/font-scale';
import { isLongAmount } from '../long-amount';
import { avatarOf } from '../people';
import { NameAndAmount } from '../period/name-and-amount';
import { DashedRule } from './dashed-rule';
import type { MapTransfer } from './map-order';
import { receiverGroups } from './map-words';
import type { MapPeopleLookup } from './money-map';

type ReceiverCardsProps = {
  transfers: readonly MapTransfer[];
  people: MapPeopleLookup;
  currency: string;
};

/** A settle-up as a list: a card for each person who gets money back. */
export function ReceiverCards({ transfers, people, currency }: ReceiverCardsProps) {
  // The groups come sorted, the largest total first, and so do the payers within each. A single
  // long total is enough to stack every card.
  const groups = receiverGroups(transfers);
  /** Side by side, names and amounts would then hardly show. */
  const stacked = useLargeLetters() || groups.some(({ cents }) => isLongAmount(cents, currency));
  // In a row, the receiver has a fixed 108 and the payers take the rest; stacked, both use the
  // full width and the dashed rule goes. A payer's id is the key within a card, so `transfers`
  // should hold each pair of people once, as `mapTransfers` makes sure by merging.
  return (
    <View style={{ gap: 10 }}>
      {groups.map(({ to, cents, from }) => (
        <View key={to} style={[styles.card, !stacked && { flexDirection: 'row' }]}>
          <View style={[styles.receiver, !stacked && { width: 108 }]}>
            <Avatar {...avatarOf(people, to)} size={48} ringColor={colors.card} />
            <Text
              variant="captionMedium"
              numberOfLines={shortNameLines(people.label(to))}
              style={{ maxWidth: stacked ? undefined : 96, marginTop: space[1], textAlign: 'center' }}
            >
              {people.label(to)}
            </Text>
            <Money
              cents={cents}
              currency={currency}
              variant="title2"
              color={colors.positive}
              numberOfLines={1}
              adjustsFontSizeToFit
            />
          </View>
          {!stacked && <DashedRule />}
          <View style={[styles.payers, !stacked && { flex: 1 }]}>
            {from.map((payer) => (
              <Row key={payer.id} style={{ gap: space[2] }}>
                <Avatar {...avatarOf(people, payer.id)} size={26} ringColor={colors.card} />
                <NameAndAmount
                  style={{ flex: 1 }}
                  name={
                    <Text numberOfLines={shortNameLines(people.label(payer.id))}>
                      {people.label(payer.id)}
                    </Text>
                  }
                  amount={<Money cents={payer.cents} currency={currency} />}
                />
              </Row>
            ))}
          </View>
        </View>
      ))}
    </View>
  );
}

/**
 * These hold in both arrangements; what differs between them is added where the cards are drawn.
 */
const styles = StyleSheet.create({
  card: { borderRadius: radius.md, backgroundColor: colors.card },
  receiver: {
    alignItems: 'center',
    justifyContent: 'center',
    paddingVertical: space[4],
    paddingHorizontal: space[1],
  },
  payers: { justifyContent: 'center', gap: space[3], padding: space[4] },
});
