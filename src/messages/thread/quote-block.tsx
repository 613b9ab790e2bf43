/*
 * Draws the quote above an answer: a coloured bar, the name, the expense if there is one, and one
 * line of the text. It keeps no state and resolves nothing; a null quote gives a grey bar and a
 * note that the original is gone. Callers leave the block out when a message answers none.
 */
import { View } from 'react-native';
import { colors, iconSize, space, Text } from '@/ui';
import { Icon } from '@/ui/icons/icon';
import { type MessageQuote, oneLine } from './message-model';
import { houseTone, type MessageTone } from './tone';

/** The message that is answered; null when it is gone. */
export function QuoteBlock({ quote, tone = houseTone }: { quote: MessageQuote | null; tone?: MessageTone }) {
  // Line breaks are folded into spaces before the text is cut to one line, so "Milk", a blank line
  // and "Bread" show as "Milk Bread".
  return (
    <View style={{ flexDirection: 'row', gap: space[2] }}>
      <View style={{ width: 4, borderRadius: 2, backgroundColor: quote ? tone.bar : colors.hairline }} />
      <View style={{ flex: 1 }}>
        {quote ? (
          <>
            <View style={{ flexDirection: 'row', alignItems: 'center', gap: space[2] }}>
              <Text variant="captionMedium" numberOfLines={1} style={{ maxWidth: '50%' }}>
                {quote.name}
              </Text>
              {quote.expense && (
                <>
                  <Icon name="receipt-outline" size={iconSize.sm} color={colors.textMuted} />
                  <Text
                    variant="caption"
                    color={colors.textMuted}
                    numberOfLines={1}
                    style={{ flexShrink: 1 }}
                  >
                    {quote.expense}
                  </Text>
                </>
              )}
            </View>
            <Text variant="caption" color={colors.textMuted} numberOfLines={1}>
              {oneLine(quote.body)}
            </Text>
          </>
        ) : (
          <Text variant="caption" color={colors.textFaint}>
            Original message deleted
          </Text>
        )}
      </View>
    </View>
  );
}
