import { router } from 'expo-router';
import type { ComponentProps, ReactNode } from 'react';
import { rilvaEnabled } from '@/core/feedback-service/client';
import { settings } from '@/core/settings';
import { openElsewhere, openPage, pagesNeedPress } from '@/platform/open-link';
import { Group, ListRow, Sheet } from '@/ui';
import { APP_ICONS } from '@/ui/icons/app-icons';
import { afterSheets } from '@/ui/sheets/sheet-tracker';
import { showToast } from '@/ui/toasts';

export type SettingsSheet = 'startOrJoin' | 'contact' | 'legal';

type SettingsSheetsProps = { open: SettingsSheet | null; onClose: () => void };

/** The short lists that the settings open over themselves. */
export function SettingsSheets({ open, onClose }: SettingsSheetsProps) {
  /** The sheet goes first: a page that opens under a sheet would stay covered. */
  const leave = (step: () => void) => () => {
    onClose();
    afterSheets(step);
  };
  const showPage = (address: string) => {
    const show = () => void openPage(address).catch(() => showToast('Couldn’t open the page'));
    if (!pagesNeedPress) return leave(show);
    return () => {
      show();
      onClose();
    };
  };

  return (
    <>
      <Rows title="Start or join a house" visible={open === 'startOrJoin'} onClose={onClose}>
        <ListRow
          icon={APP_ICONS.house}
          title="Start a house"
          caption="Set it up and invite your housemates"
          onPress={leave(() => router.push('/onboarding'))}
        />
        <ListRow
          icon="link-outline"
          title="Join with a code or link"
          caption="Someone in the house can send you one"
          onPress={leave(() => router.push('/onboarding?mode=join'))}
        />
      </Rows>
      <Rows title="Contact us" visible={open === 'contact'} onClose={onClose}>
        <ListRow
          icon={APP_ICONS.contact}
          title="Chat with us"
          caption="Help, an idea, or a bug, in your Inbox"
          onPress={leave(() => router.navigate('/talk'))}
        />
        <ListRow
          icon="mail-outline"
          title="Email us"
          caption={settings.supportEmail}
          onPress={leave(() => void writeToSupport())}
        />
        {rilvaEnabled() && (
          <ListRow
            icon="bulb-outline"
            title="Send feedback"
            caption="Report a bug or suggest an idea"
            onPress={leave(() => router.push('/send-feedback'))}
          />
        )}
      </Rows>
      <Rows title="Privacy & terms" visible={open === 'legal'} onClose={onClose}>
        <ListRow icon={APP_ICONS.privacy} title="Privacy policy" onPress={showPage(settings.privacyUrl)} />
        <ListRow icon={APP_ICONS.terms} title="Terms of service" onPress={showPage(settings.termsUrl)} />
      </Rows>
    </>
  );
}

function Rows({ children, ...sheet }: ComponentProps<typeof Sheet> & { children: ReactNode }) {
  return (
    <Sheet {...sheet}>
      <Group style={{ marginBottom: 0 }}>{children}</Group>
    </Sheet>
  );
}

async function writeToSupport(): Promise<void> {
  const address = settings.supportEmail;
  await openElsewhere(`mailto:${address}`).catch(() => showToast(`No mail app — write to ${address}`));
}
