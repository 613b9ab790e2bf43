import type { ReactNode, Ref } from 'react';
import { View, type ViewProps } from 'react-native';
import { colors, iconSize, Row, space, Text } from '@/ui';
import { Icon, type IconName } from '@/ui/icons/icon';

type SectionProps = ViewProps & { ref?: Ref<View>; icon?: IconName; title: string };

/** Choices under their title, which screen readers say with them: the same people stand in several sections. */
export const Section = ({ icon, title, children, ...props }: SectionProps) => (
  <View role="group" aria-label={title} {...props}>
    <Row style={{ gap: space[2], marginBottom: space[3] }}>
      {icon && <Icon name={icon} size={iconSize.sm} color={colors.textMuted} />}
      <Text variant="micro" color={colors.textMuted} accessibilityRole="header">
        {title}
      </Text>
    </Row>
    {children}
  </View>
);

/** Chips on as many lines as they need. */
export const Chips = ({ children }: { children: ReactNode }) => (
  <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: space[2] }}>{children}</View>
);
