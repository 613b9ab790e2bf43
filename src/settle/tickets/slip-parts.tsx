import type { ReactNode } from 'react';
import { ActivityIndicator, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import type { TransferTicket } from '@/money/transfer-tickets';
import {
  colors,
  control,
  iconSize,
  MAX_FONT_SCALE_TIGHT,
  pressedOpacity,
  Row,
  radius,
  space,
  Text,
} from '@/ui';
import { nameLines } from '@/ui/base/font-scale';
import { Press } from '@/ui/controls/press';
import { Icon, type IconName } from '@/ui/icons/icon';

/** The step that runs. */
export type SheetStep =
  'later' | 'part' | 'undo' | 'arrived' | 'not-paid' | 'not-received' | 'refuse' | 'ledger';

export type TicketStep = (ticket: TransferTicket) => void;

/** What the sheet about a payment can do. */
export type SlipHandlers = Record<
  | 'copyPayId'
  | 'payLater'
  | 'undoPaid'
  | 'undoIou'
  | 'arrived'
  | 'notPaid'
  | 'notReceived'
  | 'refuseIou'
  | 'toLedger',
  TicketStep
> & {
  payPart: (ticket: TransferTicket, cents: number) => void;
  checkPayId: () => void;
};

type SlipHeadProps = { face: ReactNode; title: string; subtitle?: string };

export const SlipHead = ({ face, title, subtitle }: SlipHeadProps) => (
  <Row style={{ gap: space[3] }}>
    {face}
    <View style={{ flex: 1 }}>
      <Text variant="title2" accessibilityRole="header">
        {title}
      </Text>
      {subtitle && (
        <Text color={colors.textMuted} numberOfLines={nameLines()}>
          {subtitle}
        </Text>
      )}
    </View>
  </Row>
);

export type SheetOption = {
  icon: IconName;
  title: string;
  subtitle: string;
  /** A step against the other person's word. */
  negative?: boolean;
  /** It leads on within the app. */
  chevron?: boolean;
  disabled?: boolean;
  busy?: boolean;
  /** Without it the row is advice and no button. */
  onPress?: () => void;
};

const TILE = control.buttonSm;

type OptionsProps = {
  options: readonly (SheetOption | false)[];
  /** Another step runs. */
  blocked: boolean;
};

export const Options = ({ options, blocked }: OptionsProps) => (
  <View style={{ marginTop: space[4] }}>
    {options
      .filter((option) => option !== false)
      .map((option, index) => (
        <View key={option.title}>
          {index > 0 && <View style={styles.hairline} />}
          <Option {...option} blocked={blocked} />
        </View>
      ))}
  </View>
);

function Option({
  icon,
  title,
  subtitle,
  negative = false,
  chevron = false,
  disabled = false,
  busy = false,
  blocked,
  onPress,
}: SheetOption & { blocked: boolean }) {
  const ink = negative ? colors.negative : colors.text;
  const spoken = `${title}. ${subtitle}`;
  const content = (
    <>
      <View style={[styles.tile, { backgroundColor: negative ? colors.negativeWash : colors.sunk }]}>
        <Icon name={icon} size={iconSize.md} color={ink} />
      </View>
      <View style={{ flex: 1 }}>
        <Text variant="bodyStrong" color={ink}>
          {title}
        </Text>
        <Text variant="caption" color={colors.textMuted}>
          {subtitle}
        </Text>
      </View>
      {busy ? (
        <ActivityIndicator size="small" color={colors.textMuted} />
      ) : (
        chevron && <Icon name="chevron-forward" size={iconSize.sm} color={colors.textMuted} />
      )}
    </>
  );
  if (!onPress) {
    return (
      <View accessible aria-label={spoken} style={styles.option}>
        {content}
      </View>
    );
  }
  return (
    <Press
      label={spoken}
      busy={busy}
      disabled={disabled || blocked}
      onPress={onPress}
      style={[styles.option, disabled && styles.faded]}
      pressedStyle={{ opacity: pressedOpacity }}
    >
      {content}
    </Press>
  );
}

type SolidButtonProps = {
  label: string;
  icon?: IconName;
  fill: string;
  ink: string;
  disabled?: boolean;
  /** Another step runs. */
  blocked?: boolean;
  busy?: boolean;
  onPress: () => void;
  style?: StyleProp<ViewStyle>;
};

/** The one thing to do, in the colour of what it means. */
export const SolidButton = ({
  label,
  icon,
  fill,
  ink,
  disabled = false,
  blocked = false,
  busy = false,
  onPress,
  style,
}: SolidButtonProps) => (
  <Press
    label={label}
    busy={busy}
    disabled={disabled || blocked || busy}
    onPress={onPress}
    style={[styles.solid, { backgroundColor: fill }, disabled && styles.faded, style]}
    pressedStyle={{ opacity: pressedOpacity }}
  >
    {busy ? (
      <ActivityIndicator size="small" color={ink} />
    ) : (
      <>
        {icon && <Icon name={icon} size={iconSize.md} color={ink} />}
        <Text
          variant="bodyStrong"
          color={ink}
          numberOfLines={1}
          adjustsFontSizeToFit
          maxFontSizeMultiplier={MAX_FONT_SCALE_TIGHT}
          style={{ flexShrink: 1 }}
        >
          {label}
        </Text>
      </>
    )}
  </Press>
);

const styles = StyleSheet.create({
  hairline: {
    marginLeft: TILE + space[3],
    height: StyleSheet.hairlineWidth,
    backgroundColor: colors.border,
  },
  option: { flexDirection: 'row', alignItems: 'center', gap: space[3], paddingVertical: space[3] },
  tile: {
    width: TILE,
    height: TILE,
    borderRadius: radius.full,
    alignItems: 'center',
    justifyContent: 'center',
  },
  solid: {
    minHeight: control.button,
    paddingHorizontal: space[4],
    borderRadius: radius.full,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: space[2],
  },
  faded: { opacity: 0.4 },
});
