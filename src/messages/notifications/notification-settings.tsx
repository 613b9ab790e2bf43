import { useEffect, useState } from 'react';
import { RilvaWall } from '@/core/diagnostics/rilva-wall';
import { LAUNCHED_NOTIFICATION_KINDS, type NotificationKind } from '@/core/push/notification-kinds';
import { openAppSettings } from '@/platform/app-settings';
import { pushesSupported, readPushPermission } from '@/platform/push';
import { colors, Group, ListRow, Screen, Toggle } from '@/ui';
import { AppHeader } from '@/ui/headers/app-header';
import type { IconName } from '@/ui/icons/icon';
import { PageProblem } from '@/ui/states';
import { ACCOUNT_SWITCHES, type AccountSwitch, useNotificationSwitches } from './use-notification-switches';

const MONEY_KINDS = ['expenses', 'approvals', 'settlements', 'comments', 'nudges', 'reminders'];
const isMoney = ({ key }: NotificationKind) => MONEY_KINDS.includes(key);

type Switches = ReturnType<typeof useNotificationSwitches>;

/** What may make the phone buzz. The inbox gets everything in any case. */
export function NotificationSettings() {
  const switches = useNotificationSwitches();
  return (
    <Screen header={<AppHeader title="Notifications" />}>
      <PageProblem problem={switches.problem} />
      <TurnedOffGroup />
      <Group
        title="From Hovi"
        footer="Service notices — an outage, a version you need — always arrive. Everything else from us lands in your inbox either way; this is whether your phone buzzes for it."
      >
        {accountRow(switches, 'news', 'sparkles-outline', 'Occasional updates from Orvik Studio')}
      </Group>
      <Group title="Friends">
        {accountRow(switches, 'friends', 'people-outline', 'And what’s still to pay in a house you’ve left')}
        {accountRow(switches, 'social', 'person-add-outline')}
      </Group>
      {switches.inGroup && (
        <>
          <Group title="House money" footer="Your trips follow these switches too.">
            {LAUNCHED_NOTIFICATION_KINDS.filter(isMoney).map((kind) => kindRow(switches, kind))}
          </Group>
          <Group
            title="House life"
            footer="Muting something keeps it out of your notifications, not out of your inbox."
          >
            {LAUNCHED_NOTIFICATION_KINDS.filter((kind) => !isMoney(kind)).map((kind) =>
              kindRow(switches, kind),
            )}
          </Group>
        </>
      )}
    </Screen>
  );
}

// Functions and not components: a group draws the lines and corners of rows that it holds itself.

function accountRow(switches: Switches, key: AccountSwitch, icon: IconName, caption?: string) {
  const { title } = ACCOUNT_SWITCHES[key];
  return (
    <ListRow
      icon={icon}
      title={title}
      caption={caption}
      right={<Toggle label={title} {...switches.account(key)} />}
    />
  );
}

function kindRow(switches: Switches, { key, title, description }: NotificationKind) {
  return (
    <ListRow
      key={key}
      title={title}
      caption={description}
      right={<Toggle label={title} {...switches.kind(key)} />}
    />
  );
}

/** Shown when the phone lets nothing of the app through, whatever the switches say. */
function TurnedOffGroup() {
  const [allowed, setAllowed] = useState(true);
  useEffect(() => {
    if (!pushesSupported) return;
    readPushPermission().then(
      ({ granted }) => setAllowed(granted),
      () => setAllowed(false),
    );
  }, []);

  if (allowed || !openAppSettings) return null;
  return (
    <>
      <RilvaWall message="Notifications turned off in phone settings: Hovi can't send anything until they're allowed" />
      <Group
        title="Turned off in Android"
        footer="Hovi can't send anything until notifications are allowed in your phone's settings."
      >
        <ListRow
          icon="notifications-off-outline"
          tint={colors.negative}
          title="Open Settings"
          onPress={openAppSettings}
        />
      </Group>
    </>
  );
}
