import { type ReactNode, type Ref, type RefObject, useRef, useState } from 'react';
import { View } from 'react-native';
import { type AddressParts, COUNTRY, formatAddress, STATES } from '@/core/address';
import { HOUSE_NAME_MAX } from '@/core/groups/groups';
import {
  Button,
  Card,
  colors,
  control,
  Input,
  iconSize,
  Label,
  Row,
  radius,
  space,
  Text,
  tabular,
} from '@/ui';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';
import { hasGooglePlaces } from '../places/places';
import { AddressFinder } from './address-finder';
import type { useHouseAddress } from './use-house-address';

const EXAMPLE = { number: '12', street: 'Wattle Street', suburb: 'Sampleton', postcode: '3000' };

type AddressFormProps = {
  page: ReturnType<typeof useHouseAddress>;
  isAdmin: boolean;
  /** Called with what has unfolded, which may stand below the edge. */
  onReveal: (part: RefObject<View | null>) => void;
};

/** The address as a search and as its parts. */
export function AddressForm({ page, isAdmin, onReveal }: AddressFormProps) {
  const { parts, edit } = page;
  const [choosesState, setChoosesState] = useState(false);
  const states = useRef<View>(null);
  const [finding, setFinding] = useState(false);
  const field = (part: keyof AddressParts, label: string, more?: Partial<Parameters<typeof Input>[0]>) => (
    <Input
      label={label}
      value={parts[part]}
      onChangeText={(text) => edit(part, text)}
      autoCorrect={false}
      {...more}
      containerStyle={{ flex: 1, marginBottom: 0 }}
    />
  );
  return (
    <>
      {isAdmin && (
        <Input
          label="House name"
          placeholder="e.g. Haunted House"
          value={page.name}
          onChangeText={page.setName}
          autoCapitalize="words"
          maxLength={HOUSE_NAME_MAX}
          containerStyle={{ marginBottom: 0 }}
        />
      )}
      {hasGooglePlaces() && <AddressFinder loading={finding} setLoading={setFinding} onFound={page.take} />}
      <Card pad="compact" style={{ gap: space[4], marginBottom: 0 }}>
        <Pair alignItems="flex-end">
          {field('unit', 'Unit / apt', { placeholder: 'Optional' })}
          {field('number', 'Street no.', { placeholder: EXAMPLE.number })}
        </Pair>
        <Row>{field('street', 'Street name', { placeholder: EXAMPLE.street, autoCapitalize: 'words' })}</Row>
        <Row>{field('suburb', 'Suburb', { placeholder: EXAMPLE.suburb, autoCapitalize: 'words' })}</Row>
        <Pair alignItems="flex-start">
          <StateField
            state={parts.state}
            open={choosesState}
            onPress={() => {
              setChoosesState(!choosesState);
              if (!choosesState) onReveal(states);
            }}
          />
          {field('postcode', 'Postcode', {
            placeholder: EXAMPLE.postcode,
            keyboardType: 'number-pad',
            onChangeText: (text) => edit('postcode', text.replace(/\D/g, '').slice(0, 4)),
            style: tabular,
          })}
        </Pair>
        {choosesState && (
          <StateList
            ref={states}
            state={parts.state}
            onPick={(state) => {
              edit('state', state);
              setChoosesState(false);
            }}
          />
        )}
        <View>
          <Label text="Country" />
          <View style={[box, { opacity: 0.6 }]}>
            <Text color={colors.textMuted}>{COUNTRY}</Text>
          </View>
        </View>
      </Card>
      <AddressLine text={formatAddress(parts) || 'Fill in the fields to see the full address.'} />
      <Button
        title="Save"
        loading={page.busy}
        disabled={!page.changed || finding}
        onPress={() => void page.save()}
      />
    </>
  );
}

/** The whole address as others will read it. */
export function AddressLine({ text }: { text: string }) {
  return (
    <Row style={{ gap: space[2], alignItems: 'flex-start' }}>
      <Icon name="location-outline" size={iconSize.md} color={colors.textMuted} />
      <Text style={{ flex: 1 }}>{text}</Text>
    </Row>
  );
}

type PairProps = { alignItems: 'flex-start' | 'flex-end'; children: ReactNode };

const Pair = ({ alignItems, children }: PairProps) => (
  <Row style={{ gap: space[3], alignItems }}>{children}</Row>
);

type StateFieldProps = { state: string; open: boolean; onPress: () => void };

const StateField = ({ state, open, onPress }: StateFieldProps) => (
  <View style={{ flex: 1 }}>
    <Label text="State" />
    <Press
      label={`State, ${state}`}
      aria-expanded={open}
      onPress={onPress}
      style={[box, { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' }]}
      pressedStyle={{ backgroundColor: colors.border }}
    >
      <Text>{state}</Text>
      <Icon name={open ? 'chevron-up' : 'chevron-down'} size={iconSize.sm} color={colors.textMuted} />
    </Press>
  </View>
);

type StateListProps = { ref: Ref<View>; state: string; onPick: (state: string) => void };

const StateList = ({ ref, state, onPick }: StateListProps) => (
  <View ref={ref}>
    {STATES.map(({ value, label }) => (
      <Press
        key={value}
        label={label}
        selected={value === state}
        onPress={() => onPick(value)}
        style={{
          flexDirection: 'row',
          alignItems: 'center',
          gap: space[2],
          minHeight: control.target,
          paddingHorizontal: space[2],
        }}
        pressedStyle={{ backgroundColor: colors.sunk }}
      >
        <Text variant="caption" style={{ flex: 1 }}>
          {label}
        </Text>
        {value === state && <Icon name="checkmark" size={iconSize.sm} color={colors.text} />}
      </Press>
    ))}
  </View>
);

const box = {
  minHeight: control.input,
  justifyContent: 'center',
  paddingHorizontal: space[4],
  borderRadius: radius.md,
  backgroundColor: colors.sunk,
} as const;
