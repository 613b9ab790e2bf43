/*
 * Draws the house as a scrolling row of faces, the viewer first, each with a ring when its owner
 * has opened the alert and a badge for the reaction. Views and reactions come from the alert,
 * except the viewer's own reaction, which the parent passes in because it may be ahead of the
 * stored one. Only the viewer's face can be pressed; it hands the whole row to the parent, which
 * places the picker by it. `Badge` remembers the last emoji it showed to decide when to pop.
 */
import { useEffect, useRef } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withSpring } from 'react-native-reanimated';
import { memberPhoto } from '@/core/groups/member-faces';
import { housemateName } from '@/core/groups/people';
import type { GroupMemberRecord } from '@/core/records';
import {
  Avatar,
  avatarSize,
  colors,
  control,
  iconSize,
  MAX_FONT_SCALE_TIGHT,
  pressedOpacity,
  ringWidth,
  space,
  spring,
  Text,
} from '@/ui';
import { shortNameLines } from '@/ui/base/font-scale';
import { reduceMotion } from '@/ui/base/motion';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';
import { rosterInitials } from '@/ui/people';
import type { HouseAlertRecord } from './alert-rules';

/**
 * Four ring widths: on each of the two sides one for the border and one for the gap between border
 * and face.
 */
const RING = avatarSize.md + 4 * ringWidth;
const BADGE = avatarSize.xs;
/**
 * The scale at which the badge is as large as a touch target. With a target of 44 and a badge of
 * 22 it would start at 2 and shrink to 1.
 */
const POP_FROM = control.target / BADGE;

type AlertHousematesProps = {
  alert: HouseAlertRecord;
  members: readonly GroupMemberRecord[];
  viewerId: string;
  /** The viewer's reaction as shown now. */
  chosen: string | null;
  /**
   * Receives the view around the whole row, not the pressed face, so the picker's place doesn't
   * depend on how far the row is scrolled.
   */
  onOpenPicker: (row: View) => void;
};

/** Who has opened the alert and what they made of it; the viewer reacts through their own face. */
export function AlertHousemates({ alert, members, viewerId, chosen, onOpenPicker }: AlertHousematesProps) {
  const row = useRef<View>(null);
  // A list rather than one member: when the viewer isn't among the members it is empty, and the
  // row simply has no face to press.
  const own = members.filter(({ user_id }) => user_id === viewerId);
  const ordered = [...own, ...members.filter(({ user_id }) => user_id !== viewerId)];
  const initials = rosterInitials(
    ordered.map((member) => ({ id: member.user_id, name: housemateName(member) })),
  );
  // The sender and the viewer count as openers without a stored view. The viewer is looking at the
  // alert now, even if the mark is still on its way.
  const openers = new Set([alert.sender, viewerId, ...(alert.views ?? []).map(({ user_id }) => user_id)]);

  return (
    <View ref={row} collapsable={false}>
      <ScrollView horizontal showsHorizontalScrollIndicator={false} contentContainerStyle={styles.row}>
        {ordered.map((member) => {
          const { user_id } = member;
          const isViewer = user_id === viewerId;
          const reaction = isViewer
            ? chosen
            : (alert.reactions?.find((one) => one.user_id === user_id)?.emoji ?? null);
          // A reaction counts as proof of opening, so a housemate whose view was not stored still
          // gets the ring.
          const opened = openers.has(user_id) || reaction !== null;
          const short = isViewer ? 'You' : member.short_name || 'Housemate';
          const face = (
            <>
              <View style={[styles.ring, opened && styles.openedRing]}>
                <Avatar
                  size="md"
                  id={user_id}
                  name={housemateName(member)}
                  imageUrl={memberPhoto(member)}
                  initials={initials.get(user_id) || '?'}
                  ink={opened ? undefined : colors.textFaint}
                />
                <Badge emoji={reaction} canAdd={isViewer} />
              </View>
              <Text
                variant="micro"
                color={colors.textMuted}
                numberOfLines={shortNameLines(short)}
                style={styles.name}
              >
                {short}
              </Text>
            </>
          );
          // Builds the spoken text from up to three parts; a false one drops out. A housemate
          // without a view or reaction gives "Ben, hasn't opened it", one with a view "Ben, opened
          // it, no reaction". A viewer who is the sender hears "opened it", as "posted it" is kept
          // for others.
          const said = [
            short,
            user_id === alert.sender && !isViewer ? 'posted it' : opened ? 'opened it' : "hasn't opened it",
            reaction ? `reacted ${reaction}` : (isViewer || opened) && 'no reaction',
          ]
            .filter(Boolean)
            .join(', ');
          // Other faces are read out as one image with the text above, and offer no action.
          if (!isViewer) {
            return (
              <View key={user_id} accessible aria-label={said} role="img" style={styles.person}>
                {face}
              </View>
            );
          }
          return (
            <Press
              key={user_id}
              label={`${said}. Double tap to ${reaction ? 'change your reaction' : 'react'}`}
              onPress={() => row.current && onOpenPicker(row.current)}
              style={styles.person}
              pressedStyle={{ opacity: pressedOpacity }}
            >
              {face}
            </Press>
          );
        })}
      </ScrollView>
    </View>
  );
}

/** The reaction at a face's corner; it pops when it is a new one of the viewer's. */
function Badge({ emoji, canAdd }: { emoji: string | null; canAdd: boolean }) {
  const scale = useSharedValue(1);
  // Starts with the emoji of the first render, so a reaction that was already there doesn't pop
  // when the sheet opens.
  const shown = useRef(emoji);
  useEffect(() => {
    // For the viewer, going from none to 👍 or from 👍 to ❤️ pops; taking a reaction back doesn't,
    // and a housemate's badge never does.
    const isNew = canAdd && emoji !== null && emoji !== shown.current;
    // Noted before the early return, so a change that isn't animated is remembered as well.
    shown.current = emoji;
    if (!isNew || reduceMotion()) return;
    // The jump must come before the spring, which then runs from this size back to 1.
    scale.value = POP_FROM;
    scale.value = withSpring(1, spring);
  }, [emoji, canAdd, scale]);
  const pop = useAnimatedStyle(() => ({ transform: [{ scale: scale.value }] }));

  // A housemate without a reaction has no badge, while the viewer gets a plus sign as an
  // invitation.
  if (!emoji && !canAdd) return null;
  return (
    <Animated.View style={[styles.badge, !emoji && { backgroundColor: colors.text }, pop]}>
      {emoji ? (
        <Text variant="caption" maxFontSizeMultiplier={MAX_FONT_SCALE_TIGHT}>
          {emoji}
        </Text>
      ) : (
        <Icon name="add" size={iconSize.sm} color={colors.onInk} />
      )}
    </Animated.View>
  );
}

/**
 * The ring has its border from the start, only transparent, so that colouring it for an opener
 * doesn't move the face.
 */
const styles = StyleSheet.create({
  row: { gap: space[5], paddingBottom: space[1] },
  person: { alignItems: 'center', gap: space[2], outlineOffset: -2 },
  ring: {
    width: RING,
    height: RING,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: RING / 2,
    borderWidth: ringWidth,
    borderColor: 'transparent',
  },
  openedRing: { borderColor: colors.text, backgroundColor: colors.card },
  badge: {
    position: 'absolute',
    right: -space[1],
    bottom: -space[1],
    width: BADGE,
    height: BADGE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: BADGE / 2,
    borderWidth: ringWidth,
    borderColor: colors.card,
    backgroundColor: colors.card,
  },
  name: { width: 64, textAlign: 'center', textTransform: 'none' },
});
