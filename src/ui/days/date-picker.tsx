/*
 * Shows the chosen day with chips or a compact row, and mounts `DateWheels` below while open. The
 * day belongs to the caller through `value` and `onChange`; only the open state is kept here.
 * `DatePicker` works out the texts and handlers once and passes them to one of the two forms, so
 * both open and close the same chooser.
 */
import { useState } from 'react';
import { Pressable, View } from 'react-native';
import { Row } from '../base/row';
import { colors, control, iconSize, radius, space } from '../base/tokens';
import { Chip } from '../controls/chip';
import { Press } from '../controls/press';
import { Icon } from '../icons/icon';
import { Label } from '../text/label';
import { Text } from '../text/text';
import { DateWheels } from './date-wheels';
import { type ChipPreset, type DateChip, offeredChips, pickerDateLabel, presetChips } from './day-chips';
import { PickerPill } from './picker-pill';
import { useToday } from './use-today';

export type DatePickerProps = {
  /**
   * Still needed when `none` is selected, though it is then not shown as chosen.
   */
  value: string;
  onChange: (day: string) => void;
  /**
   * Past presets if left out. The compact form shows no chips and ignores this.
   */
  chips?: ChipPreset | 'none' | readonly DateChip[];
  /** Both bounds can be chosen themselves. */
  minimumDate?: string;
  maximumDate?: string;
  /** The caption above; it names the picker to screen readers too. */
  label?: string;
  /**
   * Used only where `label` is missing or empty; it draws no caption.
   */
  accessibilityLabel?: string;
  /** A chip for having no day at all. */
  none?: { label: string; selected: boolean; onSelect: () => void };
  /** "icon" asks for the compact form: the date with a calendar button. */
  trigger?: 'pill' | 'icon';
  /**
   * Also told false when a chip is pressed while the chooser was closed already.
   */
  onOpenChange?: (open: boolean) => void;
};

/** Chooses a day: by a chip, or in the platform's date chooser. */
export function DatePicker(props: DatePickerProps) {
  const { value, onChange, minimumDate, maximumDate, label, none, trigger = 'pill', onOpenChange } = props;
  const [open, setOpen] = useState(false);
  const today = useToday();
  // The one way to change the open state, so that the caller hears of each change.
  const change = (next: boolean) => {
    setOpen(next);
    onOpenChange?.(next);
  };

  const dateText = none?.selected ? 'Pick a date' : pickerDateLabel(value, today);
  const name = label || props.accessibilityLabel;
  const parts: FormProps = {
    ...props,
    dateText,
    today,
    // With the name "Paid on", the text "Sun 6 Oct 2024" becomes "Paid on, Sun 6 Oct 2024".
    spoken: (text) => (name ? `${name}, ${text}` : text),
    open,
    toggle: () => change(!open),
    close: () => change(false),
  };
  // The compact form has no place for the `none` chip, so `none` brings the chip form even with
  // the icon trigger. The chooser is mounted anew at each opening, and closing unmounts it.
  return (
    // Two pickers of one page have the same chips.
    <View role="group" aria-label={name}>
      {label && <Label text={label} />}
      {trigger === 'icon' && !none ? <CompactForm {...parts} /> : <ChipForm {...parts} />}
      {open && (
        <View style={{ marginTop: space[3] }}>
          <DateWheels
            value={value}
            empty={none?.selected}
            onChange={onChange}
            onDone={parts.close}
            minimumDate={minimumDate}
            maximumDate={maximumDate}
          />
        </View>
      )}
    </View>
  );
}

type FormProps = DatePickerProps & {
  dateText: string;
  today: string;
  spoken: (text: string) => string;
  open: boolean;
  toggle: () => void;
  close: () => void;
};

function ChipForm({ chips = 'past', none, value, onChange, spoken, dateText, today, ...picker }: FormProps) {
  // The caller's own chips go through the same bounds as the presets. Their labels serve as keys
  // and must differ from one another.
  const offered = offeredChips(
    chips === 'none' ? [] : typeof chips === 'string' ? presetChips(chips, today) : chips,
    picker.minimumDate,
    picker.maximumDate,
  );
  const noDay = none?.selected ?? false;
  // The pill is lit only when no chip accounts for the choice. With chips for today and yesterday,
  // a day last week lights the pill; no day at all lights the `none` chip instead.
  const onChip = noDay || offered.some(({ date }) => date === value);
  return (
    <Row style={{ flexWrap: 'wrap', gap: space[2] }}>
      {offered.map(({ label, date }) => (
        <Chip
          key={label}
          label={label}
          selected={!noDay && date === value}
          onPress={() => {
            // The day is told first, then the closing, so the caller gets the new day before
            // false.
            onChange(date);
            picker.close();
          }}
        />
      ))}
      {none && (
        <Chip
          label={none.label}
          selected={noDay}
          onPress={() => {
            none.onSelect();
            picker.close();
          }}
        />
      )}
      <View style={{ marginLeft: 'auto' }}>
        <PickerPill
          text={dateText}
          icon="calendar-outline"
          open={picker.open}
          lit={!onChip}
          accessibilityLabel={`${spoken(noDay ? 'no date set' : dateText)}. Pick another date`}
          onPress={picker.toggle}
        />
      </View>
    </Row>
  );
}

/**
 * Takes neither bounds nor chips: the date and the button both just toggle the chooser.
 */
function CompactForm({ dateText, spoken, open, toggle }: FormProps) {
  return (
    <Row style={{ justifyContent: 'space-between', gap: space[2] }}>
      {/* For fingers only: the button beside it does the same for everybody else. */}
      <Pressable
        accessible={false}
        tabIndex={-1}
        onPress={toggle}
        style={{ flex: 1, minHeight: control.target, justifyContent: 'center' }}
      >
        <Text variant="bodyStrong" tabular numberOfLines={1} aria-label={spoken(dateText)}>
          {dateText}
        </Text>
      </Pressable>
      <Press
        label="Choose a date"
        aria-expanded={open}
        onPress={toggle}
        style={{
          width: control.target,
          height: control.target,
          borderRadius: radius.sm,
          backgroundColor: open ? colors.text : colors.sunk,
          alignItems: 'center',
          justifyContent: 'center',
        }}
        pressedStyle={!open && { backgroundColor: colors.border }}
      >
        <Icon name="calendar-outline" size={iconSize.md} color={open ? colors.onInk : colors.text} />
      </Press>
    </Row>
  );
}
