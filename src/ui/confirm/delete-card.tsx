/*
 * Shows a card in a frame with a badge and gives screen readers one label for the whole of it. The
 * card's kind decides twice, once for the picture in CardContent and once for the words in spoken,
 * so a new kind needs a case in both.
 */
import { Image, View } from 'react-native';
import { formatCents } from '@/money/money';
import { colors, radius, space } from '../base/tokens';
import { ActivityItemRow } from '../lists/feed';
import { ListRow } from '../lists/list-row';
import { Ghost } from '../states/ghost';
import { Text } from '../text/text';
import type { ConfirmCard } from './entry';

/** A small picture of the thing that a step acts on, spoken as one. */
export function DeleteCard({ card }: { card: ConfirmCard }) {
  return (
    <View accessible role="img" aria-label={spoken(card)} style={{ marginTop: space[5] }}>
      <Ghost badge="×" solid>
        <CardContent card={card} />
      </Ghost>
    </View>
  );
}

function CardContent({ card }: { card: ConfirmCard }) {
  switch (card.kind) {
    case 'item':
      // The number is turned into a boolean first: a bare 0 would be rendered as text outside a
      // Text, which React Native rejects.
      return (
        <>
          <ActivityItemRow item={card.item} dimmed={false} ground={colors.card} surface="card" lines={2} />
          {!!card.more && (
            <Text variant="caption" color={colors.textMuted}>
              and {card.more} more
            </Text>
          )}
        </>
      );
    case 'line':
      return (
        <ListRow
          bare
          first
          singleLine
          chevron={false}
          title={card.title}
          caption={card.caption}
          avatar={card.person}
          icon={card.icon}
        />
      );
    case 'photo':
      return (
        <Image
          source={{ uri: card.uri }}
          resizeMode="cover"
          style={{ height: 150, borderRadius: radius.sm, backgroundColor: colors.bg }}
        />
      );
  }
}

/**
 * An item's own label wins unless it is empty; else title, meta texts and amount are joined. Title
 * “Milk”, one meta “Sam” and a more of 2 give “Milk, Sam, ”, then the formatted amount, then “,
 * and 2 more”.
 */
function spoken(card: ConfirmCard): string {
  switch (card.kind) {
    case 'item': {
      const { item, more } = card;
      const { cents, currency } = item.amount;
      const parts = [item.title, ...item.meta.map((meta) => meta.text), formatCents(cents, currency)];
      return (item.a11yLabel || parts.join(', ')) + (more ? `, and ${more} more` : '');
    }
    case 'line':
      return card.caption ? `${card.title}, ${card.caption}` : card.title;
    case 'photo':
      return card.label;
  }
}
