/*
 * Shows a centred row of round icon buttons that open the maker's pages. The two social links
 * appear only when their addresses are set, while the website is always there. Each button gets
 * its own way of opening and shares the handling of failures.
 */
import { settings } from '@/core/settings';
import { openElsewhere, openPage } from '@/platform/open-link';
import { colors, control, iconSize, Row, radius, space } from '@/ui';
import { Press } from '@/ui/controls/press';
import { Icon, type IconName } from '@/ui/icons/icon';
import { showToast } from '@/ui/toasts';

/** Where else the maker can be found. */
export function MakerLinks() {
  // Taken out as constants so that TypeScript still knows, inside the callbacks, that the address
  // is set.
  const { instagramUrl, tiktokUrl } = settings;
  return (
    <Row style={{ justifyContent: 'center', gap: space[2] }}>
      {instagramUrl && (
        <MakerLink
          icon="logo-instagram"
          label="Orvik Studio on Instagram"
          open={() => openElsewhere(instagramUrl)}
        />
      )}
      {tiktokUrl && (
        <MakerLink icon="logo-tiktok" label="Orvik Studio on TikTok" open={() => openElsewhere(tiktokUrl)} />
      )}
      <MakerLink icon="globe-outline" label="Hovi website" open={() => openPage(settings.websiteUrl)} />
    </Row>
  );
}

/**
 * Expects open to return a promise, whose rejection becomes a toast. The icon carries no text, so
 * the label has to name the link.
 */
function MakerLink({ icon, label, open }: { icon: IconName; label: string; open: () => Promise<void> }) {
  return (
    <Press
      role="link"
      label={label}
      onPress={() => void open().catch(() => showToast('Couldn’t open the link'))}
      style={{
        width: control.target,
        height: control.target,
        borderRadius: radius.full,
        alignItems: 'center',
        justifyContent: 'center',
      }}
      pressedStyle={{ backgroundColor: colors.sunk }}
    >
      <Icon name={icon} size={iconSize.md} color={colors.textMuted} />
    </Press>
  );
}
