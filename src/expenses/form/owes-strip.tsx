import { StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { formatCents } from '@/money/money';
import { colors, Money, space, Text } from '@/ui';
import { nameLines } from '@/ui/base/font-scale';
import { PersonLine, type SplitPerson } from '@/ui/form';
import { formCard, formLayout } from './form-rows';

type OwesStripProps = {
  people: readonly (SplitPerson & { cents: number })[];
  currency: string;
  /** Beside the heading: who covers the rounding. */
  note?: string | null;
  /** Shows in place of the people. */
  empty?: string | null;
};

/** Everybody's part of the expense. */
export function OwesStrip({ people, currency, note, empty }: OwesStripProps) {
  return (
    <Animated.View layout={formLayout()}>
      <View style={styles.heading}>
        <Text variant="micro" color={colors.textMuted} accessibilityRole="header" style={{ flexGrow: 1 }}>
          Who owes what
        </Text>
        {note ? (
          <Text
            variant="caption"
            color={colors.textMuted}
            numberOfLines={nameLines(2)}
            style={{ flexShrink: 1 }}
          >
            {note}
          </Text>
        ) : null}
      </View>
      <View style={formCard}>
        {empty || people.length === 0 ? (
          <Text variant="caption" color={colors.textMuted} style={{ padding: space[4], textAlign: 'center' }}>
            {empty || 'Nobody is on this split yet'}
          </Text>
        ) : (
          people.map((person, index) => (
            <View
              key={person.face.id}
              accessible
              role="group"
              aria-label={`${person.label}, ${formatCents(person.cents, currency)}`}
            >
              <PersonLine person={person} first={index === 0}>
                <Money cents={person.cents} currency={currency} variant="bodyStrong" />
              </PersonLine>
            </View>
          ))
        )}
      </View>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  heading: {
    flexDirection: 'row',
    // A long name or large letters leave no room for the note beside the heading.
    flexWrap: 'wrap',
    alignItems: 'baseline',
    columnGap: space[3],
    marginBottom: space[2],
  },
});
