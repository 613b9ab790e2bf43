/*
 * Renders the closing page of onboarding: a sample lock screen, a card of notification switches
 * and a footer button, with a welcome laid over them at the end. The switches edit the local
 * `prefs`, which go to `useFinish` together with the house id. A button press calls `finish` with
 * 'on', 'later' or 'as-is'; `onSaved` then sets `arrived`, which mounts `Arrival`, and that in
 * turn runs the caller's `onDone`. `asks` decides which buttons are offered, while `permission`
 * decides which note stands under the heading.
 */
import { StatusBar } from 'expo-status-bar';
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { RilvaWall } from '@/core/diagnostics/rilva-wall';
import { useHoldsHouseSetup } from '@/core/invitations/first-run';
import { useSession } from '@/core/session/session-provider';
import { GlassSwitch } from '@/first-run/dark-canvas';
import {
  attempt,
  defaultNotifications,
  type NotificationChoices,
  type PushPermissionState,
  useFinish,
  useFlow,
} from '@/first-run/flow';
import {
  Enter,
  Heading,
  PAGE,
  POSITIVE_INK,
  SIDE,
  Sub,
  TurnOnNotifications,
  WASH,
} from '@/first-run/setup-chrome';
import { Cta, EDGE, HAIRLINE, INK, MUTED, T, WHITE } from '@/first-run/story-kit';
import { firstNameOr } from '@/money/person-labels';
import { sentence } from '@/money/text';
import { openAppSettings } from '@/platform/app-settings';
import { hapticSelect, hapticToggle } from '@/platform/haptics';
import { control, space } from '@/ui';
import { StepView } from '@/ui/base/step-view';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';
import { useMoneyBefore } from '../joining/use-money-before';
import { StepFoot } from '../step-page';
import { Arrival } from './arrival';
import { LockScreen } from './lock-screen';

/**
 * The order here is the order on screen. Each `key` is both the React key and the preference that
 * its switch flips. Rows marked `withHouse` are dropped when there is no house id: with a house
 * four rows show, without one 'expenses' goes and three are left.
 */
const CHOICES: { key: keyof NotificationChoices; title: string; note: string; withHouse?: true }[] = [
  { key: 'paid', title: 'Someone pays you', note: 'Settling up and your friend ledgers' },
  {
    key: 'expenses',
    title: 'New expenses',
    note: 'When a housemate adds one you’re on',
    withHouse: true,
  },
  { key: 'social', title: 'Friend activity', note: 'Friend requests and ledger invites' },
  { key: 'news', title: 'News and offers', note: 'Now and then, from Orvik Studio' },
];

type FirstRunFinishProps = {
  /**
   * Null for somebody who goes on without a house. It decides which rows show, whose member record
   * the switches start from and how the welcome reads.
   */
  houseId: string | null;
  /**
   * May be null although `houseId` is set; the greeting then falls back to 'Welcome home'.
   */
  houseName: string | null;
  /** Runs once, when the welcome has played. */
  onDone: () => void | Promise<void>;
};

/** The last screen of a first run: which notifications the user wants, and a welcome. */
export function FirstRunFinish({ houseId, houseName, onDone }: FirstRunFinishProps) {
  const { session, profile, members } = useSession();
  const { mode } = useFlow();
  // Outside live mode this is null even when a house id came in, so the two hooks below get no
  // house. The rows, the saving and the greeting go on using `houseId` itself.
  const newHouseId = mode === 'live' ? houseId : null;
  useHoldsHouseSetup(newHouseId);
  const moneyBefore = useMoneyBefore(newHouseId);
  // The initialiser runs on the first render only, so a later change of `members` or `profile`
  // doesn't overwrite switches the user has already moved.
  const [prefs, setPrefs] = useState(() => {
    // Both ids have to match, the house and the person in it. Without a match `own` is undefined,
    // and `defaultNotifications` has only the profile to go by.
    const own = members.find((member) => member.house_id === houseId && member.user_id === session?.user.id);
    return defaultNotifications(profile, own?.notification_prefs);
  });
  // Only ever set to true, so once the welcome is mounted it stays until this screen itself goes
  // away.
  const [arrived, setArrived] = useState(false);
  // It stays busy while the welcome plays.
  const { permission, asks, busy, finish } = useFinish({ houseId, prefs, onSaved: () => setArrived(true) });

  // One `busy` value serves the top bar and the footer, so a running save also disables 'Not now'.
  // Each toggle starts from `chosen`, the latest state, and not from the `prefs` of this render,
  // so two quick taps on different rows both count. `index` is counted after the filter, which
  // leaves the divider off whichever row ends up on top. `onDone` may be plain or async: the async
  // wrapper turns a plain throw into a rejection, so `attempt` meets both in the same form.
  return (
    <StepView style={{ flex: 1, backgroundColor: PAGE }}>
      <StatusBar style="dark" />
      <TopBar onLater={asks ? () => void finish('later') : undefined} busy={busy !== null} />
      <ScrollView
        bounces={false}
        showsVerticalScrollIndicator={false}
        style={{ flex: 1 }}
        contentContainerStyle={styles.content}
      >
        <LockScreen />
        <Enter delay={540} style={{ marginTop: 24 }}>
          <Heading>Know when you get paid.</Heading>
          <Sub>Only what’s about you and your money. Change any of it later in Settings.</Sub>
          <PermissionNote permission={permission} />
          {moneyBefore && (
            <T size={14} line={20} grows aria-live="polite" style={styles.money}>
              {moneyBefore}
            </T>
          )}
        </Enter>
        <Enter delay={680} style={styles.card}>
          {CHOICES.filter(({ withHouse }) => houseId || !withHouse).map(({ key, title, note }, index) => (
            <ChoiceRow
              key={key}
              title={title}
              note={note}
              first={index === 0}
              value={prefs[key]}
              onToggle={() => setPrefs((chosen) => ({ ...chosen, [key]: !chosen[key] }))}
            />
          ))}
        </Enter>
      </ScrollView>
      <StepFoot>
        {asks ? (
          <TurnOnNotifications
            loading={busy !== null}
            disabled={busy !== null}
            onPress={() => void finish('on')}
          />
        ) : (
          <Cta label="Continue" loading={busy !== null} onPress={() => void finish('as-is')} />
        )}
      </StepFoot>
      {arrived && (
        <Arrival
          line={welcomeLine({ houseId, houseName, firstName: firstNameOr(profile?.name, '') })}
          onDone={() => void attempt(async () => onDone())}
        />
      )}
    </StepView>
  );
}

function welcomeLine({
  houseId,
  houseName,
  firstName,
}: Pick<FirstRunFinishProps, 'houseId' | 'houseName'> & { firstName: string }): string {
  // The id is tested before the name, so a name without an id is ignored. An empty name counts as
  // missing.
  const greeting = !houseId ? 'You’re all set' : houseName ? `Welcome to ${houseName}` : 'Welcome home';
  // An empty `firstName` takes its comma away with it. House 'Elm St' and first name 'Sam' hand
  // 'Welcome to Elm St, Sam' to `sentence`; without the first name it is 'Welcome to Elm St'.
  return sentence(`${greeting}${firstName && `, ${firstName}`}`);
}

/**
 * Without `onLater` there is no 'Not now'. The empty flexible view in front keeps what is left at
 * the right edge.
 */
function TopBar({ onLater, busy }: { onLater?: () => void; busy: boolean }) {
  const { top } = useSafeAreaInsets();
  // Taken from the flow and not from the props; a flow without `close` gets no cross.
  const { close } = useFlow();
  return (
    <View style={[styles.bar, { marginTop: top + space[2] }]}>
      <View style={{ flex: 1 }} />
      {onLater && (
        <Press label="Not now" reach={8} disabled={busy} onPress={onLater} pressedStyle={{ opacity: 0.5 }}>
          <T size={15} line={20} weight="500" color={MUTED} grows>
            Not now
          </T>
        </Press>
      )}
      {close && (
        <Press
          label="Close"
          reach={8}
          onPress={() => {
            hapticSelect();
            close();
          }}
        >
          <Icon name="close" size={22} color={INK} />
        </Press>
      )}
    </View>
  );
}

/**
 * Only 'granted' and 'blocked' lead to a note. With another state, or where `openAppSettings` is
 * missing, the result is null and nothing is drawn.
 */
function PermissionNote({ permission }: { permission: PushPermissionState }) {
  if (permission === 'granted') {
    return (
      <T size={14} line={20} color={POSITIVE_INK} grows style={{ marginTop: 10 }}>
        Notifications are already on for Hovi on this phone.
      </T>
    );
  }
  // Where there are no settings to open, there are no notifications either.
  return permission === 'blocked' && openAppSettings ? <Blocked onOpen={openAppSettings} /> : null;
}

/**
 * Takes the opener as a prop because `PermissionNote` has already tested that it exists, so no
 * second check is needed here.
 */
function Blocked({ onOpen }: { onOpen: () => void }) {
  return (
    <View style={styles.blocked}>
      <RilvaWall message="Notifications are off for Hovi in Settings. Open Settings" />
      <T size={14} line={20} color={MUTED} grows>
        Notifications are off for Hovi in Android Settings.
      </T>
      <Press label="Open Settings" role="link" reach={8} onPress={onOpen} pressedStyle={{ opacity: 0.5 }}>
        <T size={14} line={20} weight="600" grows style={{ textDecorationLine: 'underline' }}>
          Open Settings
        </T>
      </Press>
    </View>
  );
}

type ChoiceRowProps = { title: string; note: string; first: boolean; value: boolean; onToggle: () => void };

/**
 * The whole row is the switch: `Press` carries the role, the label and the state, with the note as
 * its hint. `GlassSwitch` gets a value but no handler, so it merely shows what the parent holds.
 */
const ChoiceRow = ({ title, note, first, value, onToggle }: ChoiceRowProps) => (
  <Press
    role="switch"
    label={title}
    accessibilityHint={note}
    selected={value}
    onPress={() => {
      hapticToggle();
      onToggle();
    }}
    style={[styles.row, !first && styles.line]}
  >
    <View style={{ flex: 1 }}>
      <T size={15} line={20} weight="600" grows>
        {title}
      </T>
      <T size={13} line={18} color={MUTED} grows>
        {note}
      </T>
    </View>
    <View style={{ transform: [{ scale: 0.9 }] }}>
      <GlassSwitch value={value} onLight />
    </View>
  </Press>
);

/**
 * The side padding sits on the card and not on the rows, so the divider drawn by `line` stops 16
 * short of the card's edges. `bar` has a fixed height, which keeps the content below in place when
 * it holds no buttons.
 */
const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space[4],
    height: control.target,
    marginHorizontal: SIDE,
  },
  content: { paddingHorizontal: SIDE, paddingTop: space[2], paddingBottom: space[6] },
  blocked: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 6, marginTop: 10 },
  money: { marginTop: 16, padding: 16, borderRadius: 16, backgroundColor: WASH },
  card: {
    marginTop: 20,
    paddingHorizontal: 16,
    borderWidth: 1,
    borderColor: EDGE,
    borderRadius: 20,
    backgroundColor: WHITE,
  },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingVertical: 12, outlineOffset: -2 },
  line: { borderTopWidth: 1, borderTopColor: HAIRLINE },
});
