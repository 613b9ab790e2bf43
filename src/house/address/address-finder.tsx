import { useRef, useState } from 'react';
import { ActivityIndicator, View } from 'react-native';
import type { AddressParts } from '@/core/address';
import { colors, ErrorText, Group, Input, ListRow, Row, space } from '@/ui';
import { lookUpFailure } from '../places/places';
import { useAddressSearch } from '../places/use-address-search';
import type { HousePlace } from './house-address-data';

type AddressFinderProps = {
  /** Whether the picked address is still being fetched. */
  loading: boolean;
  setLoading: (loading: boolean) => void;
  onFound: (parts: AddressParts, place: HousePlace) => void;
};

/** Finds an address from its beginning. */
export function AddressFinder({ loading, setLoading, onFound }: AddressFinderProps) {
  const [query, setQuery] = useState('');
  const { suggestions, searching, error, setError, retrieve } = useAddressSearch(query);

  /** Counts up with every letter and pick: what was asked for before is no longer wanted. */
  const newest = useRef(0);

  async function pick(placeId: string): Promise<void> {
    newest.current += 1;
    const own = newest.current;
    setLoading(true);
    setError(null);
    try {
      const { parts, lat, lng } = await retrieve(placeId);
      if (own !== newest.current) return;
      onFound(parts, { lat, lng, placeId });
      setQuery('');
    } catch (thrown) {
      if (own !== newest.current) return;
      setError(lookUpFailure(thrown));
    }
    setLoading(false);
  }

  return (
    <View>
      <Row>
        <Input
          label="Search address"
          leading="search"
          placeholder="Start typing the address"
          value={query}
          onChangeText={(text) => {
            newest.current += 1;
            setLoading(false);
            setQuery(text);
            setError(null);
          }}
          autoCapitalize="words"
          autoComplete="street-address"
          autoCorrect={false}
          returnKeyType="search"
          containerStyle={{ flex: 1, marginBottom: 0 }}
        />
        {(searching || loading) && (
          <ActivityIndicator
            size="small"
            color={colors.textMuted}
            style={{ position: 'absolute', right: space[4], bottom: space[4] }}
          />
        )}
      </Row>
      <View aria-live="polite">
        {suggestions.length > 0 && (
          <Group style={{ marginTop: space[2], marginBottom: 0 }}>
            {suggestions.map(({ placeId, primary, secondary }) => (
              <ListRow
                key={placeId}
                icon="location-outline"
                title={primary}
                caption={secondary || undefined}
                chevron={false}
                onPress={() => void pick(placeId)}
              />
            ))}
          </Group>
        )}
      </View>
      {error && <ErrorText style={{ marginTop: space[2] }}>{error}</ErrorText>}
    </View>
  );
}
