/*
 * Shows a summary of the reactions to an announcement and a tray for adding or removing one's own.
 * The counts belong to the parent: pressing an emoji only reports it through onToggle, and the
 * numbers change when new counts come in. The one piece of local state is whether the tray is
 * open, which the summary pill and the round button both flip.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { REACTIONS, type ReactionCount, reactionSummary } from '@/core/announcements/reactions';
import { plural } from '@/money/text';
import { hapticSelect } from '@/platform/haptics';
import { colors, control, iconSize, radius, space, Text } from '@/ui';
import { FadeIn } from '@/ui/base/fade-in';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';

type AnnouncementReactionsProps = {
  /**
   * An emoji without an entry here still appears in the tray, just without a number.
   */
  counts: readonly ReactionCount[];
  /**
   * Called alike for adding and removing, so the parent has to tell from its own counts which one
   * is meant.
   */
  onToggle: (emoji: string) => void;
  /**
   * Blocks the add button and the emoji, but not the summary pill, so existing counts can still be
   * opened and closed.
   */
  disabled?: boolean;
};

/** What everybody made of it, and a tray of emoji to join in. */
export function AnnouncementReactions({ counts, onToggle, disabled = false }: AnnouncementReactionsProps) {
  const [open, setOpen] = useState(false);
  const { top, total } = reactionSummary(counts);
  const toggleTray = () => setOpen(!open);
  return (
    <View style={{ gap: space[2] }}>
      <View style={styles.row}>
        {total > 0 && (
          <Press
            label={`${plural(total, 'reaction')}. Show reactions`}
            onPress={toggleTray}
            style={styles.pill}
          >
            <Text variant="caption">{top.join('')}</Text>
            <Text variant="caption" color={colors.textMuted} tabular>
              {total}
            </Text>
          </Press>
        )}
        <Press
          label={open ? 'Close reactions' : 'Add a reaction'}
          disabled={disabled}
          onPress={toggleTray}
          style={styles.pill}
        >
          <Icon name={open ? 'close' : 'add'} size={iconSize.sm} color={colors.textMuted} />
        </Press>
      </View>
      {open && (
        <FadeIn>
          <View style={styles.tray}>
            {REACTIONS.map((emoji) => {
              // An emoji with no entry falls back to the empty object, and the defaults make it 0
              // and not mine. Its label then reads "👍. React", while a count of 3 that includes
              // the user reads "👍, 3, yours. Remove".
              const { n = 0, mine = false } = counts.find((count) => count.emoji === emoji) ?? {};
              return (
                <Press
                  key={emoji}
                  label={`${emoji}${n ? `, ${n}` : ''}${mine ? ', yours. Remove' : '. React'}`}
                  disabled={disabled}
                  onPress={() => {
                    hapticSelect();
                    // The tray stays open after a press, so several emoji can be toggled in a row.
                    onToggle(emoji);
                  }}
                  style={[styles.choice, mine && styles.mine]}
                >
                  <Text>{emoji}</Text>
                  {n > 0 && (
                    <Text variant="caption" color={colors.textMuted} tabular>
                      {n}
                    </Text>
                  )}
                </Press>
              );
            })}
          </View>
        </FadeIn>
      )}
    </View>
  );
}

/**
 * The mine style comes after choice and replaces only its two colours. The border width is the
 * same in both states, so toggling doesn't shift the layout. A choice has a minimum width, not a
 * fixed one, which lets it grow to fit its count.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: space[2] },
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space[1],
    minHeight: 32,
    paddingHorizontal: space[3],
    borderRadius: radius.full,
    backgroundColor: colors.sunk,
  },
  tray: { flexDirection: 'row', flexWrap: 'wrap', gap: space[2] },
  choice: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 2,
    minWidth: control.target,
    height: control.target,
    paddingHorizontal: space[1],
    borderRadius: radius.full,
    borderWidth: 1,
    borderColor: colors.hairline,
    backgroundColor: colors.card,
  },
  mine: { backgroundColor: colors.accentWash, borderColor: colors.accent },
});
