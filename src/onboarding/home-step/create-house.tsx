import { useRef, useState } from 'react';
import { ActivityIndicator, StyleSheet, type TextInput, View } from 'react-native';
import Animated, { FadeIn } from 'react-native-reanimated';
import { useSession } from '@/core/session/session-provider';
import { hapticSuccess } from '@/platform/haptics';
import { showProblem } from '@/shell/alerts';
import { Icon } from '@/ui/icon';
import { reduceMotion } from '@/ui/motion';
import { Press } from '@/ui/press';
import { Text } from '@/ui/text';
import { iconSize, space } from '@/ui/tokens';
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
} from '@/welcome/dark-canvas';
import { attempt, defaultFeatures, type FlowEffects, useFlow } from '@/welcome/flow';
import { useHousePlace } from './use-house-place';

/** Starts a house at an address, for somebody who knows the app already. */
export function CreateHouse({ onJoin }: { onJoin: () => void }) {
  const { refreshHouse } = useSession();
  const { effects } = useFlow();
  const addressField = useRef<TextInput>(null);
  const nameField = useRef<TextInput>(null);
  const place = useHousePlace({ onFree: () => setTimeout(() => nameField.current?.focus(), 250) });
  const [name, setName] = useState('');
  const [features, setFeatures] = useState(defaultFeatures);
  const [startAnyway, setStartAnyway] = useState<string | null>(null);
  const [showErrors, setShowErrors] = useState(false);
  const [busy, setBusy] = useState(false);
  /** A second try must not make a second house. */
  const made = useRef<Awaited<ReturnType<FlowEffects['createHouse']>> | null>(null);

  const { picked, suggestions } = place;
  const taken = picked !== null && place.houseHere && startAnyway !== picked.formatted;
  const noPlace = showErrors && !picked;
  const noName = showErrors && !name.trim();

  async function create(): Promise<void> {
    if (busy) return;
    if (!picked || !name.trim()) {
      setShowErrors(true);
      (picked ? nameField : addressField).current?.focus();
      return;
    }
    setBusy(true);
    const fail = (title: string, error: unknown, nothingChanged = false) => {
      setBusy(false);
      showProblem({ title, ghost: 'tiles', error, nothingChanged, retry: () => void create() });
    };
    if (!made.current) {
      const created = await attempt(() =>
        effects.createHouse({ name: name.trim(), address: picked, placeId: picked.placeId }),
      );
      if (!created.ok) return fail('Couldn’t create your house', created.error, true);
      made.current = created.value;
    }
    const house = made.current;
    const settled = await attempt(() => effects.settleHouse({ house, features }));
    if (!settled.ok) return fail('Your house is made, but its settings didn’t save', settled.error);
    hapticSuccess();
    setBusy(false);
    // The gate leads somebody with a house on to the app.
    await refreshHouse().catch(() => {});
  }

  const message =
    place.error ?? (noPlace && !suggestions.length ? 'Choose the full address from the suggestions' : null);
  return (
    <View style={{ gap: space[4] }}>
      <GlassField
        inputRef={addressField}
        label="Address"
        placeholder="Search your Australian address"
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
          <QuietLink title="Start a new house here anyway" onPress={() => setStartAnyway(picked.formatted)} />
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
            inputRef={nameField}
            label="House name"
            placeholder="e.g. The Church Street Crew"
            value={name}
            onChangeText={setName}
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
              onChange={(alerts) => setFeatures({ ...features, alerts })}
            />
            <GlassSwitchRow
              title="Shopping list"
              note="One shared list for the house"
              value={features.shopping}
              onChange={(shopping) => setFeatures({ ...features, shopping })}
            />
          </View>
        </Animated.View>
      )}
      {!taken && <PrimaryButton title="Create house" loading={busy} onPress={() => void create()} />}
    </View>
  );
}

const styles = StyleSheet.create({
  suggestion: { flexDirection: 'row', alignItems: 'center', gap: space[3], paddingVertical: space[3] },
  line: { borderTopWidth: StyleSheet.hairlineWidth, borderTopColor: GLASS_EDGE },
  private: { flexDirection: 'row', gap: space[2] },
});
