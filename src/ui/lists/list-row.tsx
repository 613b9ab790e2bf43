import type { ReactNode } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import { MAX_FONT_SCALE, nameLines, useLargeLetters } from '../base/font-scale';
import { hasContent } from '../base/has-content';
import { textScale } from '../base/scaled-text';
import {
  avatarSize,
  colors,
  control,
  iconSize,
  RowValueContext,
  rowCaption,
  rowRipple,
  space,
} from '../base/tokens';
import { Press } from '../controls/press';
import { HoviIcon, type HoviIconName } from '../icons/hovi-icon';
import { Icon, type IconName } from '../icons/icon';
import { Avatar, type AvatarProps } from '../people/avatar';
import { Text } from '../text/text';

export type ListRowProps = {
  title: string;
  caption?: string;
  /** At the right; a `Money` takes the row's look here. */
  value?: ReactNode;

  /** What leads the row: the first of these that is given. */
  avatar?: Pick<AvatarProps, 'id' | 'name' | 'imageUrl' | 'placeholder' | 'initials' | 'outline'> & {
    size?: keyof typeof avatarSize;
  };
  hoviIcon?: HoviIconName;
  icon?: IconName;
  lead?: ReactNode;
  /** Colour of the leading icon. */
  tint?: string;

  onPress?: () => void;
  onLongPress?: () => void;
  /** At the end, in place of the chevron. */
  right?: ReactNode;
  chevron?: boolean;
  singleLine?: boolean;
  titleSmall?: boolean;
  titleAccessory?: ReactNode;
  destructive?: boolean;
  /** Without side padding. */
  bare?: boolean;
  /** Without the line along the top. */
  first?: boolean;
  children?: ReactNode;
  /** For a row that is one of several to choose from. */
  selected?: boolean;
  /** Spoken for a row that can be pressed; the title when absent. */
  accessibilityLabel?: string;
  /** How the value of a row that can be pressed is read out, where it says more by its colour. */
  spokenValue?: string;
  /** Rounds a pressed row's corners; set by `Group`. */
  corners?: { top: boolean; bottom: boolean; radius: number };
};

const LONG_PRESS_MS = 400;
/** A title of one such word always has room beside the widest value. */
const SHORT_WORD_LETTERS = 9;
/** Of a wide letter in a title. */
const LETTER_WIDTH = 10;

/** A row of options, people, settings or facts. */
export function ListRow(props: ListRowProps) {
  const { title, onPress, onLongPress, selected, accessibilityLabel = title, spokenValue, corners } = props;
  if (!onPress && !onLongPress) return <RowContent {...props} />;

  const pressable = (
    <Press
      label={accessibilityLabel}
      readsContent={props.accessibilityLabel === undefined && spokenValue === undefined}
      value={spokenValue}
      role={selected === undefined ? 'button' : 'radio'}
      selected={selected}
      onPress={onPress}
      onLongPress={onLongPress}
      delayLongPress={LONG_PRESS_MS}
      ripple={rowRipple}
      // The group's corners would cut off a focus ring around the row.
      style={{ outlineOffset: -2 }}
      pressedStyle={{ backgroundColor: colors.sunk }}
    >
      <RowContent {...props} />
    </Press>
  );
  if (!corners?.top && !corners?.bottom) return pressable;
  const top = corners.top ? corners.radius : 0;
  const bottom = corners.bottom ? corners.radius : 0;
  return (
    <View
      style={{
        overflow: 'hidden',
        borderTopLeftRadius: top,
        borderTopRightRadius: top,
        borderBottomLeftRadius: bottom,
        borderBottomRightRadius: bottom,
      }}
    >
      {pressable}
    </View>
  );
}

function RowContent(props: ListRowProps) {
  const { title, caption, value, onPress, right, chevron = true, singleLine = false, children } = props;
  const sidePad = props.bare ? 0 : space[4];
  const lead = leadOf(props);
  const valueBelow = useLargeLetters();
  return (
    <View
      style={{
        flexDirection: 'row',
        alignItems: 'center',
        gap: space[3],
        minHeight: control.row,
        paddingVertical: space[3],
        paddingHorizontal: sidePad,
      }}
    >
      {lead && <View style={{ width: lead.width, alignItems: 'center' }}>{lead.content}</View>}
      {/* A long value gives way before the title breaks within its words, and takes what a short title leaves. */}
      <View style={isShort(props) && !valueBelow ? { flexGrow: 1 } : { flex: 1, minWidth: roomFor(props) }}>
        <TitleLine accessory={props.titleAccessory}>
          <Text
            variant={props.titleSmall ? 'captionMedium' : 'title3'}
            color={colorOf(props)}
            numberOfLines={nameLines(singleLine ? 1 : 2)}
            style={{ flexShrink: 1 }}
          >
            {title}
          </Text>
        </TitleLine>
        {caption && (
          <Text
            color={colors.textMuted}
            numberOfLines={singleLine ? nameLines() : undefined}
            style={rowCaption}
          >
            {caption}
          </Text>
        )}
        {valueBelow && hasContent(value) && <RowValue value={value} color={colorOf(props)} />}
        {children}
      </View>
      {!valueBelow && hasContent(value) && (
        <View style={{ flexShrink: 1, maxWidth: '60%' }}>
          <RowValue value={value} color={colorOf(props)} />
        </View>
      )}
      {right ??
        (onPress && chevron && (
          <View style={{ marginLeft: -space[1] }}>
            <Icon name="chevron-forward" size={iconSize.sm} color={colors.textFaint} />
          </View>
        ))}
      {!props.first && <View style={[hairline, { left: sidePad + (lead ? lead.width + space[3] : 0) }]} />}
    </View>
  );
}

function TitleLine({ accessory, children }: { accessory: ReactNode; children: ReactNode }) {
  if (!accessory) return children;
  return (
    <View
      style={{
        flexDirection: 'row',
        flexWrap: 'wrap',
        alignItems: 'center',
        gap: space[1],
      }}
    >
      {children}
      {accessory}
    </View>
  );
}

function RowValue({ value, color }: { value: ReactNode; color: string }) {
  if (typeof value !== 'string' && typeof value !== 'number') {
    return <RowValueContext value={true}>{value}</RowValueContext>;
  }
  return (
    <Text variant="bodyMedium" color={color} numberOfLines={1} maxFontSizeMultiplier={MAX_FONT_SCALE}>
      {value}
    </Text>
  );
}

/** What stands before the texts, and how wide its slot is. */
function leadOf({ avatar, hoviIcon, icon, lead, tint, destructive }: ListRowProps) {
  if (avatar) {
    const { size = 'md', ...person } = avatar;
    return { width: avatarSize[size], content: <Avatar {...person} size={size} /> };
  }
  const color = destructive ? colors.negative : tint;
  if (hoviIcon) {
    return { width: iconSize.md, content: <HoviIcon name={hoviIcon} size={iconSize.md} color={color} /> };
  }
  if (icon) {
    return {
      width: iconSize.md,
      content: <Icon name={icon} size={iconSize.md} color={color ?? colors.text} />,
    };
  }
  return lead ? { width: avatarSize.md, content: lead } : null;
}

function colorOf({ destructive }: ListRowProps): string {
  return destructive ? colors.negative : colors.text;
}

const hairline: ViewStyle = {
  position: 'absolute',
  top: 0,
  right: 0,
  height: StyleSheet.hairlineWidth,
  backgroundColor: colors.hairline,
  pointerEvents: 'none',
};

const isShort = ({ title, caption, children, titleAccessory }: ListRowProps) =>
  title.length <= SHORT_WORD_LETTERS && !/\s/.test(title) && !caption && !children && !titleAccessory;

/** Enough for the longest word, as far as a third of the row goes. */
function roomFor({ title, caption, children, titleAccessory }: ListRowProps): ViewStyle['minWidth'] {
  const letters = Math.max(...title.split(/\s+/).map((word) => word.length));
  if (letters > SHORT_WORD_LETTERS || caption || children || titleAccessory) return '33%';
  return letters * LETTER_WIDTH * Math.min(textScale(), MAX_FONT_SCALE);
}
