import { StyleSheet, View } from 'react-native';
import { Avatar, colors, Money, Row, radius, space, Text } from '@/ui';
import { avatarOf } from '../people';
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
export const ReceiverCards = ({ transfers, people, currency }: ReceiverCardsProps) => (
  <View style={{ gap: 10 }}>
    {receiverGroups(transfers).map(({ to, cents, from }) => (
      <View key={to} style={styles.card}>
        <View style={styles.receiver}>
          <Avatar {...avatarOf(people, to)} size={48} ringColor={colors.card} />
          <Text variant="captionMedium" numberOfLines={1} style={{ maxWidth: 96, marginTop: space[1] }}>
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
        <DashedRule />
        <View style={styles.payers}>
          {from.map((payer) => (
            <Row key={payer.id} style={{ gap: space[2] }}>
              <Avatar {...avatarOf(people, payer.id)} size={26} ringColor={colors.card} />
              <Text numberOfLines={1} style={styles.name}>
                {people.label(payer.id)}
              </Text>
              <Money
                cents={payer.cents}
                currency={currency}
                numberOfLines={1}
                adjustsFontSizeToFit
                style={styles.amount}
              />
            </Row>
          ))}
        </View>
      </View>
    ))}
  </View>
);

const styles = StyleSheet.create({
  card: { flexDirection: 'row', borderRadius: radius.md, backgroundColor: colors.card },
  receiver: {
    width: 108,
    alignItems: 'center',
    justifyContent: 'center',
    paddingVertical: space[4],
    paddingHorizontal: space[1],
  },
  // A long amount shrinks before it leaves a name without letters.
  name: { flexGrow: 1, flexShrink: 1, flexBasis: 0, minWidth: '40%' },
  amount: { flexShrink: 1, textAlign: 'right' },
  payers: { flex: 1, justifyContent: 'center', gap: space[3], padding: space[4] },
});
