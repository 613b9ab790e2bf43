import { View } from 'react-native';
import { formatAddress } from '@/core/address';
import { Button, Chip, colors, Input, Row, space, Text } from '@/ui';
import { AddressLine } from './address-form';
import type { Review } from './review';

type AddressReviewProps = {
  review: Review;
  busy: boolean;
  onChange: (suburb: string) => void;
  onBack: () => void;
  onConfirm: () => void;
};

/** Asks whether the address that was found is the one that was meant. */
export function AddressReview({ review, busy, onChange, onBack, onConfirm }: AddressReviewProps) {
  const { parts, suburbs } = review;
  const offersChips = suburbs.length >= 2;
  return (
    <>
      <AddressLine text={formatAddress(parts)} />
      {offersChips && (
        <View style={{ gap: space[2] }}>
          <Text variant="micro" color={colors.textMuted}>
            Suburb
          </Text>
          <Row style={{ flexWrap: 'wrap', gap: space[2] }}>
            {suburbs.map((suburb) => (
              <Chip
                key={suburb}
                label={suburb}
                selected={suburb === parts.suburb}
                onPress={() => onChange(suburb)}
              />
            ))}
          </Row>
        </View>
      )}
      <Input
        label={offersChips ? 'Or type another' : 'Suburb'}
        placeholder="Sampleton"
        value={parts.suburb}
        onChangeText={onChange}
        autoCapitalize="words"
        containerStyle={{ marginBottom: 0 }}
      />
      <Row style={{ gap: space[3] }}>
        <Button title="Back" variant="secondary" onPress={onBack} style={{ flex: 1 }} />
        <Button
          title="Confirm address"
          variant="accent"
          loading={busy}
          disabled={!parts.suburb.trim()}
          onPress={onConfirm}
          style={{ flex: 2 }}
        />
      </Row>
    </>
  );
}
