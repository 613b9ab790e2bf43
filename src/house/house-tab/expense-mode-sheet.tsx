/*
 * Offers the choice of who may change other people's expenses, as a sheet of radio rows. One list
 * of copy feeds both the rows and expenseModeTitle, so the wording is the same wherever a mode is
 * named. The sheet holds no state: the chosen mode comes in as a prop, and a tap is merely
 * reported through onChoose.
 */
import { View } from 'react-native';
import type { ExpenseChangeMode } from '@/core/records';
import { colors, iconSize, rowRipple, Sheet, space, Text } from '@/ui';
import { Press } from '@/ui/controls/press';
import { Icon, type IconName } from '@/ui/icons/icon';

type ModeCopy = { key: ExpenseChangeMode; title: string; caption: string; icon: IconName };

/** The House tab's own words for who may change an expense. */
const EXPENSE_MODE_COPY: readonly ModeCopy[] = [
  { key: 'anyone', title: 'Anyone', caption: 'Changes save straight away', icon: 'people-outline' },
  {
    key: 'ask',
    title: 'Ask first',
    caption: 'Changes wait for the owner to approve',
    icon: 'person-question-outline',
  },
  {
    key: 'owners',
    title: 'Only whoever added or paid',
    caption: 'Others can only comment',
    icon: 'person-lock-outline',
  },
];

/**
 * Gives an empty string for a mode that has no entry in the list.
 */
export const expenseModeTitle = (key: ExpenseChangeMode) =>
  EXPENSE_MODE_COPY.find((mode) => mode.key === key)?.title ?? '';

type ExpenseModeSheetProps = {
  visible: boolean;
  /**
   * The mode in force; its row carries the checkmark.
   */
  mode: ExpenseChangeMode;
  /**
   * When false the rows stay readable but can't be pressed, and a note says who may change them.
   */
  canChange: boolean;
  /**
   * Also called when the row already chosen is tapped. The sheet doesn't close itself afterwards;
   * that is up to the caller.
   */
  onChoose: (mode: ExpenseChangeMode) => void;
  onClose: () => void;
};

export function ExpenseModeSheet({ visible, mode, canChange, onChoose, onClose }: ExpenseModeSheetProps) {
  return (
    <Sheet
      visible={visible}
      title="Editing others’ expenses"
      subtitle="Who can change an expense they didn’t add. Anyone can always comment."
      onClose={onClose}
    >
      <View role="radiogroup" aria-label="Editing others’ expenses">
        {EXPENSE_MODE_COPY.map((copy) => (
          <ModeRow
            key={copy.key}
            copy={copy}
            chosen={copy.key === mode}
            disabled={!canChange}
            onPress={() => onChoose(copy.key)}
          />
        ))}
      </View>
      {!canChange && (
        <Text variant="caption" color={colors.textMuted} style={{ marginTop: space[3], textAlign: 'center' }}>
          Only admins can change this.
        </Text>
      )}
    </Sheet>
  );
}

type ModeRowProps = { copy: ModeCopy; chosen: boolean; disabled: boolean; onPress: () => void };

/**
 * Title and caption are joined into one label, so a screen reader reads the row as a single
 * option. The checkmark's column keeps its width when empty, so the text doesn't shift or wrap
 * differently as the choice moves.
 */
function ModeRow({ copy: { title, caption, icon }, chosen, disabled, onPress }: ModeRowProps) {
  return (
    <Press
      role="radio"
      label={`${title}. ${caption}`}
      selected={chosen}
      disabled={disabled}
      onPress={onPress}
      ripple={disabled ? undefined : rowRipple}
      style={{ flexDirection: 'row', alignItems: 'center', gap: space[3], paddingVertical: space[3] }}
      pressedStyle={{ opacity: 0.6 }}
    >
      <Icon name={icon} size={iconSize.md} color={disabled ? colors.textFaint : colors.text} />
      <View style={{ flex: 1 }}>
        <Text variant="title3" color={disabled ? colors.textMuted : colors.text}>
          {title}
        </Text>
        <Text variant="caption" color={colors.textMuted}>
          {caption}
        </Text>
      </View>
      <View style={{ width: iconSize.md }}>
        {chosen && <Icon name="checkmark" size={iconSize.md} color={colors.accentInk} />}
      </View>
    </Press>
  );
}
