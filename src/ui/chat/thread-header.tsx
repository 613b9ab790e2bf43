/*
 * Draws a centred column of a tile, the title and perhaps a subtitle, and pins a close button to
 * the top left corner and the caller's node to the top right. The two corners lie outside the
 * flow, so the title stays centred whether or not there is a node on the right. No state is kept
 * here: the caller does the closing through onClose.
 */
import type { ReactNode } from 'react';
import { View, type ViewStyle } from 'react-native';
import { nameLines } from '../base/font-scale';
import { avatarSize, colors, control, iconSize, PAGE_PAD, space } from '../base/tokens';
import { Press } from '../controls/press';
import { Icon, type IconName } from '../icons/icon';
import { IconTile } from '../icons/icon-tile';
import { useSheetName } from '../sheets/sheet-name';
import { Text } from '../text/text';
import { BrandTile } from './brand-tile';

type ThreadHeaderProps = {
  title: string;
  /** For a title that stands nowhere else: it takes as many lines as it needs. */
  wholeTitle?: boolean;
  subtitle?: string;
  /** In place of the app's own face. */
  icon?: IconName;
  onClose: () => void;
  /** At the top right corner. */
  right?: ReactNode;
};

/** The head of a chat sheet. */
export function ThreadHeader({
  title,
  wholeTitle = false,
  subtitle,
  icon,
  onClose,
  right,
}: ThreadHeaderProps) {
  // A hook, so it has to run on each render, before the return and outside any condition.
  useSheetName(title);
  return (
    <View style={{ minHeight: avatarSize.md + space[6], justifyContent: 'center', paddingBottom: space[2] }}>
      <View style={{ alignItems: 'center', gap: 2, paddingHorizontal: PAGE_PAD + control.buttonSm }}>
        {icon ? <IconTile icon={icon} size={avatarSize.md} /> : <BrandTile size={avatarSize.md} />}
        <Text
          numberOfLines={wholeTitle ? undefined : 1}
          accessibilityRole="header"
          style={{ textAlign: 'center' }}
        >
          {title}
        </Text>
        {subtitle && (
          <Text
            variant="caption"
            color={colors.textMuted}
            numberOfLines={nameLines()}
            style={{ textAlign: 'center' }}
          >
            {subtitle}
          </Text>
        )}
      </View>
      <Press label="Close" onPress={onClose} reach={12} style={[corner, { left: PAGE_PAD }]}>
        <Icon name="chevron-down" size={iconSize.lg} color={colors.text} />
      </Press>
      {right && <View style={[corner, { right: PAGE_PAD }]}>{right}</View>}
    </View>
  );
}

/**
 * Both corners share this and add their own left or right. Being absolute, they take no width from
 * the column, so its side padding of PAGE_PAD plus a small button leaves the room for them.
 */
const corner: ViewStyle = { position: 'absolute', top: space[3] };
