/*
 * Draws the form for a new house and keeps no state of its own: values, flags and actions all come
 * from the `house` object. The form opens in stages. Typing an address brings suggestions, and a
 * picked one brings the name field and two switches. If a house is already at that address,
 * `taken` puts a card in place of those fields and the create button, with the choice to join that
 * house or to start another anyway.
 */
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import Animated, { FadeIn } from 'react-native-reanimated';
import {
  GLASS_EDGE,
  GlassCard,
  GlassField,
  GlassSwitchRow,
  INK,
  INK_QUIET,
  INK_SOFT,
  MARIGOLD,
  NEGATIVE_ON_DARK,
  PrimaryButton,
  QuietLink,
} from '@/first-run/dark-canvas';
import { iconSize, space, Text } from '@/ui';
import { reduceMotion } from '@/ui/base/motion';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';
import type { NewHouse } from './use-new-house';

/**
 * `house` is all that `useNewHouse` returns, held above this panel. `onJoin` is used by the card
 * for a taken address.
 */
type CreateHouseProps = { house: NewHouse; onJoin: () => void };

/** Starts a house at an address, for somebody who knows the app already. */
export function CreateHouse({ house, onJoin }: CreateHouseProps) {
  // `noPlace` and `noName` stay false until a try to create has found something missing, so a
  // fresh form shows no errors.
  const { place, name, features, taken, noPlace, noName } = house;
  // `picked` turns null as soon as the address is edited. The name field and the switches then
  // leave the screen, but their values stay in `house` and are back with the next pick.
  const { picked, suggestions } = place;
  // A search error goes first. The hint is held back while there are suggestions to tap: with
  // `noPlace` true, no search error and three suggestions, the field is marked but no message
  // stands below it.
  const message =
    place.error ?? (noPlace && !suggestions.length ? 'Choose the full address from the suggestions' : null);
  // `place.choose` is not awaited because it reports a failed look-up through `place.error`, which
  // ends up in `message`. A suggestion with an empty `secondary` is read out as its `primary`
  // alone, since the filter drops the empty part along with its comma. After 'Start a new house
  // here anyway' `taken` is false but `place.houseHere` is still true, which is what brings up the
  // line about a second house. Each switch spreads `features` first, so changing one keeps the
  // other. 'Create house' also shows before an address is picked; pressing it then marks what is
  // missing.
  return (
    <View style={{ gap: space[4] }}>
      <GlassField
        inputRef={house.addressField}
        label="Address"
        placeholder="Search your Australian address"
        leading="search"
        value={place.text}
        onChangeText={place.type}
        error={noPlace}
        autoCapitalize="words"
        autoComplete="street-address"
        returnKeyType="next"
        trailing={place.searching && <ActivityIndicator color={INK} style={{ marginRight: space[3] }} />}
      />
      {suggestions.length > 0 && (
        <GlassCard style={{ paddingVertical: space[1] }}>
          {suggestions.map(({ placeId, primary, secondary }, index) => (
            <Press
              key={placeId}
              label={[primary, secondary].filter(Boolean).join(', ')}
              onPress={() => void place.choose(placeId)}
              style={[styles.suggestion, index > 0 && styles.line]}
              pressedStyle={{ opacity: 0.6 }}
            >
              <Icon name="location-outline" size={iconSize.md} color={MARIGOLD} />
              <View style={{ flex: 1 }}>
                <Text variant="bodyStrong" color={INK} numberOfLines={1}>
                  {primary}
                </Text>
                {secondary !== '' && (
                  <Text variant="caption" color={INK_QUIET} numberOfLines={1}>
                    {secondary}
                  </Text>
                )}
              </View>
            </Press>
          ))}
        </GlassCard>
      )}
      {message && (
        <Text variant="caption" color={NEGATIVE_ON_DARK} accessibilityRole="alert">
          {message}
        </Text>
      )}
      <View style={styles.private}>
        <Icon name="lock-closed-outline" size={iconSize.sm} color={INK_QUIET} />
        <Text variant="caption" color={INK_QUIET} style={{ flex: 1 }}>
          Kept private to your house. Used for the map — never shown as your house name.
        </Text>
      </View>
      {taken && (
        <GlassCard raised style={{ gap: space[3] }}>
          <Text variant="title3" color={INK}>
            There’s already a house here
          </Text>
          <Text color={INK_SOFT}>
            If those are your housemates, join their house rather than starting a second one at the same
            address. Ask one of them for the code or QR from their House tab, or to send you an invite —
            nobody is added to a house without doing it themselves.
          </Text>
          <PrimaryButton title="Join their house" onPress={onJoin} />
          <QuietLink title="Start a new house here anyway" onPress={house.startAnyway} />
        </GlassCard>
      )}
      {picked && !taken && (
        <Animated.View entering={reduceMotion() ? undefined : FadeIn.duration(240)} style={{ gap: space[3] }}>
          {place.houseHere && (
            <Text variant="caption" color={INK_SOFT}>
              A second house at this address, separate from the one already here.
            </Text>
          )}
          <GlassField
            inputRef={house.nameField}
            label="House name"
            placeholder="e.g. The Church Street Crew"
            value={name}
            onChangeText={house.setName}
            error={noName}
            autoCapitalize="words"
            returnKeyType="done"
          />
          <Text variant="caption" color={noName ? NEGATIVE_ON_DARK : INK_QUIET}>
            {noName ? 'A name your housemates will recognise' : 'What everyone sees in Hovi.'}
          </Text>
          <View>
            <GlassSwitchRow
              first
              title="House alerts"
              note="Bins night, a leak, the Wi-Fi’s down"
              value={features.alerts}
              onChange={(alerts) => house.setFeatures({ ...features, alerts })}
            />
            <GlassSwitchRow
              title="Shopping list"
              note="One shared list for the house"
              value={features.shopping}
              onChange={(shopping) => house.setFeatures({ ...features, shopping })}
            />
          </View>
        </Animated.View>
      )}
      {!taken && (
        <PrimaryButton title="Create house" loading={house.busy} onPress={() => void house.create()} />
      )}
    </View>
  );
}

/**
 * `line` goes on each suggestion after the first, so the dividers stand between rows and not at
 * the top of the card.
 */
const styles = StyleSheet.create({
  suggestion: { flexDirection: 'row', alignItems: 'center', gap: space[3], paddingVertical: space[3] },
  line: { borderTopWidth: StyleSheet.hairlineWidth, borderTopColor: GLASS_EDGE },
  private: { flexDirection: 'row', gap: space[2] },
});
