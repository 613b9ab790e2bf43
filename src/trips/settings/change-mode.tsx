/*
 * Shows a trip's stored rule for changing other people's expenses and lets an admin pick another.
 * A tap saves at once, apart from any form around it: choose stores the mode, then catchUp loads
 * the trip anew, and the checkmark moves only when the new record arrives as the trip prop. Anyone
 * who is not an admin gets the current rule as one plain row.
 */
import { View } from 'react-native';
import { setExpenseChangeMode } from '@/core/expenses/change-requests';
import { EXPENSE_CHANGE_MODES, expenseChangeMode } from '@/core/expenses/change-rules';
import type { ExpenseChangeMode, GroupRecord } from '@/core/records';
import { showProblem } from '@/shell/alerts';
import { colors, Group, iconSize, ListRow } from '@/ui';
import { useOneAtATime } from '@/ui/base/use-one-at-a-time';
import { Icon } from '@/ui/icons/icon';

type ChangeModeProps = {
  trip: GroupRecord;
  isAdmin: boolean;
  /** Shows the saved choice. */
  catchUp: () => Promise<void>;
};

/** Who may change expenses that others have added. */
export function ChangeMode({ trip, isAdmin, catchUp }: ChangeModeProps) {
  const { oneAtATime } = useOneAtATime();
  // Read from the trip on each render and not kept in state, so a save that fails leaves the old
  // choice marked with nothing to roll back.
  const current = expenseChangeMode(trip.settings);

  async function choose(mode: ExpenseChangeMode): Promise<void> {
    if (mode === current) return;
    await oneAtATime(async () => {
      try {
        await setExpenseChangeMode(trip.id, mode);
        await catchUp();
      } catch (error) {
        showProblem({
          title: 'Couldn’t change who can edit',
          ghost: 'trip',
          error,
          nothingChanged: true,
          // Goes through choose again with the mode that failed, and so through oneAtATime as
          // well.
          retry: () => void choose(mode),
        });
      }
    });
  }

  const title = 'Changing someone else’s expense';
  if (!isAdmin) {
    // The assertion holds only as long as expenseChangeMode returns keys that EXPENSE_CHANGE_MODES
    // lists; a key missing from the list would crash the row below on mode.icon.
    const mode = EXPENSE_CHANGE_MODES.find(({ key }) => key === current)!;
    return (
      <Group title={title} footer="Only the organiser can change this.">
        <ListRow icon={mode.icon} title={mode.title} caption={mode.caption} />
      </Group>
    );
  }
  return (
    <View role="radiogroup" aria-label={title}>
      <Group
        title={title}
        footer="Whoever added or paid for an expense can always change it — or the organiser, once both have left. Nobody can change a settled one."
      >
        {EXPENSE_CHANGE_MODES.map(({ key, icon, title: name, caption }) => (
          <ListRow
            key={key}
            icon={icon}
            title={name}
            caption={caption}
            accessibilityLabel={`${name}. ${caption}`}
            selected={key === current}
            onPress={() => void choose(key)}
            right={
              <View style={{ width: iconSize.md }}>
                {key === current && <Icon name="checkmark" size={iconSize.md} color={colors.text} />}
              </View>
            }
          />
        ))}
      </Group>
    </View>
  );
}
