import { useState } from 'react';
import { ActivityIndicator, View } from 'react-native';
import { line1, line2, type PickedAddress } from '@/core/address';
import { AddressSheet } from '@/onboarding';
import { colors, control, iconSize, radius, space, Text } from '@/ui';
import { nameLines } from '@/ui/base/font-scale';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';
import type { useSavedAddress } from './use-saved-address';

type AddressFieldProps = {
  picked: PickedAddress | null;
  saved: ReturnType<typeof useSavedAddress>;
  onPick: (address: PickedAddress) => void;
};

/** The user's home address, which is found by a search and never typed in full. */
export function AddressField({ picked, saved, onPick }: AddressFieldProps) {
  const [searching, setSearching] = useState(false);
  const place = picked ?? saved.address;
  const loading = !picked && saved.status === 'loading';
  const search = 'Search your address';
  const text = place ? [line1(place.parts), line2(place.parts)].filter(Boolean).join(', ') : null;
  return (
    <View style={{ gap: space[2], marginBottom: space[4] }}>
      <Text variant="micro" color={colors.textMuted}>
        Address
      </Text>
      <Press
        label={place ? `Address, ${place.formatted}. Change` : `Address. ${search}`}
        onPress={() => setSearching(true)}
        style={{
          flexDirection: 'row',
          flexWrap: 'wrap',
          alignContent: 'center',
          alignItems: 'center',
          columnGap: space[2],
          minHeight: control.input,
          paddingVertical: space[2],
          paddingHorizontal: space[4],
          borderRadius: radius.md,
          backgroundColor: colors.sunk,
        }}
        pressedStyle={{ opacity: 0.6 }}
      >
        <Icon name="location-outline" size={iconSize.md} color={colors.textFaint} />
        <Text
          color={text ? colors.text : colors.textFaint}
          numberOfLines={nameLines(2)}
          // In large letters the word at its end moves below.
          style={{ flex: 1, minWidth: '60%' }}
        >
          {text ?? (loading ? 'Loading your address…' : search)}
        </Text>
        {loading ? (
          <ActivityIndicator size="small" color={colors.textMuted} />
        ) : (
          <Text variant="caption" color={colors.textMuted} style={{ marginLeft: 'auto' }}>
            {place ? 'Change' : 'Search'}
          </Text>
        )}
      </Press>
      {!picked && saved.status === 'failed' && (
        <Press label="Couldn’t load your saved address. Try again" reach={space[2]} onPress={saved.reload}>
          <Text variant="caption" color={colors.negative}>
            Couldn’t load your saved address. Try again
          </Text>
        </Press>
      )}
      <Text variant="caption" color={colors.textMuted}>
        Only you see your full address. Friends see your suburb.
      </Text>
      <AddressSheet
        visible={searching}
        current={place}
        onPick={(address) => {
          setSearching(false);
          onPick(address);
        }}
        onClose={() => setSearching(false)}
      />
    </View>
  );
}
