/*
 * Draws the step of a new roster that asks for the chore, its name, how it is shared and, for
 * turns, how often. It holds no state: what is selected is read from `draft`, and each press or
 * keystroke hands a changed copy to `onChange`, which has to come back as the next `draft` for
 * anything to show.
 */
import { View } from 'react-native';
import { Input, iconSize, Label, Row, space } from '@/ui';
import { HoviIcon, type HoviIconName } from '@/ui/icons/hovi-icon';
import { Icon, type IconName } from '@/ui/icons/icon';
import { ROSTER_ICONS } from '@/ui/icons/roster-icons';
import { ChoiceTile } from './choice-tile';
import { type RosterDraft, withKind } from './new-roster-rules';
import type { Cadence, RosterMode } from './roster-data';

/**
 * Each key is written into `draft.mode` as it stands, and the same key decides which tile is
 * selected.
 */
const SHARING: readonly { key: RosterMode; label: string; icon: HoviIconName }[] = [
  { key: 'rotation', label: 'Take turns', icon: 'take-turns' },
  { key: 'weekdays', label: 'Fixed days', icon: 'fixed-days' },
];

/**
 * Not each cadence is on offer: a draft with 'every_other_day' would show none of these tiles as
 * selected.
 */
const HOW_OFTEN: readonly { key: Cadence; label: string; icon: IconName }[] = [
  { key: 'daily', label: 'Daily', icon: 'today-outline' },
  { key: 'weekly', label: 'Weekly', icon: 'calendar-outline' },
  { key: 'fortnightly', label: 'Fortnightly', icon: 'repeat-outline' },
  { key: 'monthly', label: 'Monthly', icon: 'calendar-number-outline' },
];

/**
 * `onChange` gets the whole draft, not just the changed field, so callers can store it as it is.
 */
type StepProps = { draft: RosterDraft; onChange: (draft: RosterDraft) => void };

/** What the chore is, and how the house shares it. */
export function ChoreStep({ draft, onChange }: StepProps) {
  // Choosing a kind goes through `withKind` because it may change the name as well, while the
  // other fields are simply replaced. Five tiles of 22% would need 110% of the row, so at most
  // four stand side by side; in a row narrower than about 327 points the tile's least width of 72
  // takes over, and fewer may fit. Switching to fixed days hides the cadence but leaves it in the
  // draft, so it is still chosen on switching back.
  return (
    <View style={{ gap: space[6] }}>
      <View>
        <Label text="WHAT NEEDS DOING?" />
        <Row role="radiogroup" aria-label="What needs doing?" style={{ flexWrap: 'wrap', gap: space[2] }}>
          {ROSTER_ICONS.map(({ key, label, icon }) => (
            <ChoiceTile
              key={key}
              label={label}
              icon={(ink) => <Icon name={icon} size={iconSize.md} color={ink} />}
              selected={draft.icon === key}
              minHeight={68}
              width="22%"
              onPress={() => onChange(withKind(draft, key))}
            />
          ))}
        </Row>
        <Input
          placeholder="Name it — e.g. Water the plants"
          value={draft.name}
          onChangeText={(name) => onChange({ ...draft, name })}
          maxLength={120}
          returnKeyType="done"
          containerStyle={{ marginTop: space[3], marginBottom: 0 }}
        />
      </View>
      <View>
        <Label text="HOW IS IT SHARED?" />
        <Row role="radiogroup" aria-label="How is it shared?" style={{ gap: space[2] }}>
          {SHARING.map(({ key, label, icon }) => (
            <ChoiceTile
              key={key}
              label={label}
              icon={(ink) => <HoviIcon name={icon} color={ink} active={draft.mode === key} />}
              selected={draft.mode === key}
              minHeight={72}
              onPress={() => onChange({ ...draft, mode: key })}
            />
          ))}
        </Row>
      </View>
      {draft.mode === 'rotation' && (
        <View>
          <Label text="HOW OFTEN?" />
          <Row role="radiogroup" aria-label="How often?" style={{ gap: space[2] }}>
            {HOW_OFTEN.map(({ key, label, icon }) => (
              <ChoiceTile
                key={key}
                label={label}
                icon={(ink) => <Icon name={icon} size={iconSize.md} color={ink} />}
                selected={draft.cadence === key}
                minHeight={58}
                onPress={() => onChange({ ...draft, cadence: key })}
              />
            ))}
          </Row>
        </View>
      )}
    </View>
  );
}
