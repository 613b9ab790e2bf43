import type { ReactNode } from 'react';
import { View } from 'react-native';
import { colors, iconSize, Row, space, Text } from '@/ui';
import { Icon, type IconName } from '@/ui/icons/icon';

export const SectionHead = ({ icon, title }: { icon?: IconName; title: string }) => (
  <Row style={{ gap: space[2], marginBottom: space[3] }}>
    {icon && <Icon name={icon} size={iconSize.sm} color={colors.textMuted} />}
    <Text variant="micro" color={colors.textMuted} accessibilityRole="header">
      {title}
    </Text>
  </Row>
);

/** Chips on as many lines as they need. */
export const Chips = ({ children }: { children: ReactNode }) => (
  <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: space[2] }}>{children}</View>
);
