import { NavigationRouteContext } from 'expo-router/react-navigation';
import { type ReactNode, useContext } from 'react';
import { type TextStyle, View, type ViewStyle } from 'react-native';
import { useHeadingFocus } from '@/platform/heading-focus';
import { nameLines, TightText } from '../base/font-scale';
import { colors, control, iconSize, isAndroid, PAGE_PAD, space } from '../base/tokens';
import { Press } from '../controls/press';
import { SHEET_HEADER_TOP } from '../headers/header-metrics';
import { Icon, type IconName } from '../icons/icon';
import { Text } from '../text/text';
import { isCompactSheetRoute } from './compact-sheet-routes';
import { useSheetName } from './sheet-name';
import { SheetHead } from './sheet-scroll';

type SheetHeaderProps = {
  title?: string;
  onClose: () => void;
  /** At the right end. */
  right?: ReactNode;
  /** Without a word, the phone leaves the close control out on compact sheets. */
  closeButton?: boolean;
  /** For a sheet of several steps: a way back, once there is one, and always a way out. */
  flow?: { onBack?: () => void };
};

/** The row at the top of a sheet route's content. */
export function SheetHeader({ title, onClose, right, closeButton, flow }: SheetHeaderProps) {
  useSheetName(title);
  const route = useContext(NavigationRouteContext)?.name;
  const closes = closeButton ?? !(isAndroid && isCompactSheetRoute(route));
  return (
    <TightText>
      <View style={{ minHeight: control.buttonSm, justifyContent: 'center', marginBottom: space[4] }}>
        {title &&
          (flow ? (
            <StepTitle key={title}>{title}</StepTitle>
          ) : (
            <Text variant="title3" numberOfLines={nameLines()} style={titleStyle}>
              {title}
            </Text>
          ))}
        {flow ? (
          <>
            {flow.onBack && <StepButton icon="arrow-back" label="Back" onPress={flow.onBack} side="left" />}
            <StepButton icon="close" label="Close" onPress={onClose} side="right" />
          </>
        ) : (
          <>
            {closes && (
              <Press label="Close" onPress={onClose} reach={12} style={[end, { left: 0 }]}>
                <Icon name="chevron-down" size={iconSize.lg} color={colors.text} />
              </Press>
            )}
            {right && <View style={[end, { right: 0 }]}>{right}</View>}
          </>
        )}
      </View>
    </TightText>
  );
}

type SheetTopProps = SheetHeaderProps & {
  /** Below the title. */
  children?: ReactNode;
};

/** The same with the margins of a sheet, to stand still above a `SheetScroll`: before it, or anywhere inside it. */
export const SheetTop = ({ children, ...header }: SheetTopProps) => (
  <SheetHead>
    <View style={{ paddingTop: SHEET_HEADER_TOP, paddingHorizontal: PAGE_PAD }}>
      <SheetHeader {...header} />
      {children}
    </View>
  </SheetHead>
);

/** The next step's takes the focus from the button that led there. */
function StepTitle({ children }: { children: string }) {
  return (
    <Text
      ref={useHeadingFocus()}
      variant="title3"
      numberOfLines={nameLines()}
      accessibilityRole="header"
      style={titleStyle}
    >
      {children}
    </Text>
  );
}

type StepButtonProps = { icon: IconName; label: string; onPress: () => void; side: 'left' | 'right' };

function StepButton({ icon, label, onPress, side }: StepButtonProps) {
  return (
    <Press
      label={label}
      onPress={onPress}
      reach={12}
      style={[end, { [side]: -space[2], width: control.buttonSm, alignItems: 'center' }]}
    >
      <Icon name={icon} size={iconSize.md} color={colors.text} />
    </Press>
  );
}

const titleStyle: TextStyle = { marginHorizontal: control.buttonSm, textAlign: 'center' };
const end: ViewStyle = { position: 'absolute', top: 0, bottom: 0, justifyContent: 'center' };
