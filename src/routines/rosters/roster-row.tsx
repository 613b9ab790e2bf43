/*
 * Draws one roster as a row with two press areas side by side: a wide one with icon, name and
 * caption that opens the roster, and a circle that ticks it. They are siblings, not nested, so
 * each has its own label and handler. The state passed in decides the caption's colour and whether
 * there is a circle; the row keeps no state of its own and reports presses through its callbacks.
 */
import { View } from 'react-native';
import { colors, control, IconTile, iconSize, Row, radius, space, Text } from '@/ui';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';
import { rosterIcon } from '@/ui/icons/roster-icons';
import type { RosterRecord } from './roster-data';

type RosterRowProps = {
  roster: RosterRecord;
  caption: string;
  /** "idle": nobody is on duty. */
  state: 'done' | 'due' | 'idle';
  /**
   * Only enlarges the icon tile and the circle, from 32 to 40.
   */
  isMine: boolean;
  /**
   * Each row draws the hairline above itself, so the first one has to leave it out.
   */
  first: boolean;
  /**
   * Cannot fire while the state is "idle", as the circle is not rendered then.
   */
  onToggle: () => void;
  onOpen: () => void;
};

/**
 * Keyed by the row's state: a state added there needs a colour here.
 */
const CAPTION_COLORS = { done: colors.positive, due: colors.textMuted, idle: colors.textFaint };

export function RosterRow({ roster, caption, state, isMine, first, onToggle, onOpen }: RosterRowProps) {
  const size = isMine ? 40 : 32;
  const done = state === 'done';
  return (
    <Row
      style={{
        minHeight: control.row,
        paddingRight: state === 'idle' ? 0 : space[4],
        borderTopWidth: first ? 0 : 1,
        borderColor: colors.hairline,
      }}
    >
      <Press
        label={roster.name}
        readsContent
        onPress={onOpen}
        style={{
          flex: 1,
          minHeight: control.row,
          flexDirection: 'row',
          alignItems: 'center',
          gap: space[3],
          paddingVertical: space[3],
          paddingHorizontal: space[4],
        }}
        pressedStyle={{ backgroundColor: colors.sunk }}
      >
        <IconTile
          icon={rosterIcon(roster.icon)}
          tint={colors.accentInk}
          background={colors.accentWash}
          size={size}
        />
        <View style={{ flex: 1 }}>
          <Text variant="title3" numberOfLines={1}>
            {roster.name}
          </Text>
          <Text variant="caption" color={CAPTION_COLORS[state]} numberOfLines={1}>
            {caption}
          </Text>
        </View>
        {state === 'idle' && <Icon name="chevron-forward" size={iconSize.sm} color={colors.textFaint} />}
      </Press>
      {state !== 'idle' && (
        <DoneCircle
          done={done}
          size={size}
          label={`${done ? 'Mark not done' : 'Mark done'}: ${roster.name}`}
          onPress={onToggle}
        />
      )}
    </Row>
  );
}

type DoneCircleProps = { done: boolean; size: number; label: string; onPress: () => void };

/**
 * A checkbox without state: it shows `done` as given and changes only when the parent passes a new
 * value. The border goes when the fill comes, while width and height stay the same, so ticking
 * does not shift the row.
 */
function DoneCircle({ done, size, label, onPress }: DoneCircleProps) {
  return (
    <Press
      role="checkbox"
      label={label}
      selected={done}
      onPress={onPress}
      reach={10}
      style={{
        width: size,
        height: size,
        borderRadius: radius.full,
        borderWidth: done ? 0 : 1,
        borderColor: colors.border,
        backgroundColor: done ? colors.positive : 'transparent',
        alignItems: 'center',
        justifyContent: 'center',
      }}
      pressedStyle={{ opacity: 0.6 }}
    >
      {done && <Icon name="checkmark" size={iconSize.md} color={colors.onInk} />}
    </Press>
  );
}
