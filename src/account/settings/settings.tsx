import { type Href, router } from 'expo-router';
import { useState } from 'react';
import { ScrollView, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useFocusData } from '@/core/data/use-focus-data';
import { SPLIT_BILLS_LAUNCHED, TRAVEL_LAUNCHED } from '@/core/flags/launch';
import { memberOf } from '@/core/groups/find-member';
import { useSession } from '@/core/session/session-provider';
import { fetchMyPayId } from '@/settle';
import { useSignOut } from '@/shell/gate/use-sign-out';
import { RAIL_BOTTOM_INSET, SectionPage, SectionSheet } from '@/shell/tabs/section-page';
import { Button, colors, Group, ListRow, PAGE_PAD, space, Toggle } from '@/ui';
import { APP_ICONS } from '@/ui/icons/app-icons';
import { RetryBanner } from '@/ui/states';
import { HqGroup } from './hq-group';
import { MakerLinks } from './maker-links';
import { SettingsHead } from './settings-head';
import { type SettingsSheet, SettingsSheets } from './settings-sheets';
import { usePreferences } from './use-preferences';

const open = (path: Href) => () => router.push(path);

/** The way to everything that is the user's own, and the way out. */
export function Settings() {
  const { isAppAdmin } = useSession();
  const [sheet, setSheet] = useState<SettingsSheet | null>(null);
  const preferences = usePreferences();
  const { bottom } = useSafeAreaInsets();
  return (
    <SectionPage routeName="settings">
      <ScrollView contentContainerStyle={{ flexGrow: 1 }}>
        <SettingsHead />
        <SectionSheet color={colors.sunk} style={{ paddingHorizontal: PAGE_PAD, paddingTop: PAGE_PAD }}>
          <SpacesGroup onStartOrJoin={() => setSheet('startOrJoin')} />
          <AccountGroup />
          {preferences.problem && (
            <RetryBanner
              message={preferences.problem.message}
              onRetry={preferences.problem.retry}
              style={{ marginBottom: space[6] }}
            />
          )}
          <PreferencesGroup preferences={preferences} />
          <HelpGroup onOpen={setSheet} />
          {isAppAdmin && <HqGroup />}
          <SignOutGroup />
          <MakerLinks />
          {/* The links scroll clear of the feedback launcher. */}
          <View style={{ height: RAIL_BOTTOM_INSET + bottom }} />
        </SectionSheet>
      </ScrollView>
      <SettingsSheets open={sheet} onClose={() => setSheet(null)} />
    </SectionPage>
  );
}

function SpacesGroup({ onStartOrJoin }: { onStartOrJoin: () => void }) {
  const { session, house, members } = useSession();
  const role = memberOf(members, session?.user.id)?.role;
  return (
    <Group title="Your spaces">
      {house ? (
        <ListRow
          icon={APP_ICONS.house}
          title={house.name}
          caption={`House · ${role === 'admin' ? 'admin' : 'member'}`}
          onPress={() => router.navigate('/house')}
        />
      ) : (
        <ListRow
          icon={APP_ICONS.house}
          title="Living with people?"
          caption="Set up a house to split rent, bills and groceries by your own rules."
        >
          <Button
            title="Start or join a house"
            variant="secondary"
            small
            onPress={onStartOrJoin}
            style={{ alignSelf: 'flex-start', marginTop: space[3] }}
          />
        </ListRow>
      )}
      {TRAVEL_LAUNCHED && (
        <ListRow
          icon={APP_ICONS.travel}
          title="Trips"
          caption="Past and upcoming trips"
          onPress={open('/travel')}
        />
      )}
    </Group>
  );
}

function AccountGroup() {
  const { session } = useSession();
  const userId = session?.user.id;
  const payId = useFocusData(async () => (userId ? fetchMyPayId(userId) : null), [userId]);
  return (
    <Group title="Account">
      <ListRow
        icon="person-circle-outline"
        title="Your profile"
        caption="Name, photo, @username"
        onPress={open('/profile')}
      />
      <ListRow
        icon={APP_ICONS.friends}
        title="Friends"
        caption="Requests, invitations and blocked accounts"
        onPress={open('/people')}
      />
      <ListRow
        icon="cash-outline"
        title="PayID"
        caption={payId.data ?? 'Add yours so people can pay you back'}
        onPress={open('/payid')}
      />
      <ListRow
        icon={APP_ICONS.security}
        title="Account & security"
        caption="Sign-in, email, delete account"
        onPress={open('/security')}
      />
    </Group>
  );
}

function PreferencesGroup({ preferences }: { preferences: ReturnType<typeof usePreferences> }) {
  return (
    <Group title="Preferences">
      <ListRow icon={APP_ICONS.notifications} title="Notifications" onPress={open('/notifications')} />
      <ListRow
        icon={APP_ICONS.scan}
        title="Improve receipt scanning"
        caption="Share scans to train the scanner"
        right={
          <Toggle
            label="Improve receipt scanning"
            value={preferences.sharesScans}
            onValueChange={preferences.chooseShareScans}
          />
        }
      />
      <ListRow
        icon="pulse-outline"
        title="Share usage stats"
        caption="Which features get used, never amounts"
        right={
          <Toggle
            label="Share usage stats"
            value={preferences.sharesUsage}
            disabled={!preferences.usageKnown}
            onValueChange={preferences.chooseShareUsage}
          />
        }
      />
    </Group>
  );
}

function HelpGroup({ onOpen }: { onOpen: (sheet: SettingsSheet) => void }) {
  return (
    <Group title="Help">
      <ListRow icon="compass-outline" title="How Hovi works" onPress={open('/how-hovi-works')} />
      {TRAVEL_LAUNCHED && (
        <ListRow icon={APP_ICONS.travel} title="How trips work" onPress={open('/trip-intro?replay=1')} />
      )}
      {SPLIT_BILLS_LAUNCHED && (
        <ListRow
          icon={APP_ICONS.settle}
          title="How splitting works"
          onPress={open('/split-intro?replay=1')}
        />
      )}
      <ListRow icon={APP_ICONS.contact} title="Contact us" onPress={() => onOpen('contact')} />
      <ListRow icon={APP_ICONS.terms} title="Privacy & terms" onPress={() => onOpen('legal')} />
    </Group>
  );
}

function SignOutGroup() {
  const signOut = useSignOut();
  return (
    <Group>
      <ListRow icon="log-out-outline" title="Sign out" onPress={() => void signOut()} />
    </Group>
  );
}
