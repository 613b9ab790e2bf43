/*
 * Shows alerts as cards to swipe through sideways, with a dot for each when there are several.
 * Scrolling and dots share `index`: a scroll sets it from the offset, and a pressed dot sets it
 * first and then scrolls there. The `pressed` ref settles which of the two leads while that scroll
 * is under way. Meanwhile `useTabSwipeHold` turns off the swiping of the surrounding tabs during a
 * touch, and a new first alert brings a slider that is at its start back to the first card.
 */
import { useNavigation } from 'expo-router';
import { useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet, useWindowDimensions, View, type ViewStyle } from 'react-native';
import { alertWhenLabel } from '@/money/when-label';
import { Avatar, Chip, colors, iconSize, isAndroid, PAGE_PAD, radius, space, Text } from '@/ui';
import { nameLines } from '@/ui/base/font-scale';
import { Press } from '@/ui/controls/press';
import { HoviIcon } from '@/ui/icons/hovi-icon';
import { Icon } from '@/ui/icons/icon';
import {
  alertShownUntilLabel,
  type HouseAlertRecord,
  isAlertExpired,
  isAlertUnread,
  reactionCounts,
} from './alert-rules';

/**
 * Part of each scroll step, so the style, the snapping and the offset sums must all use this same
 * value.
 */
const GAP = space[3];
/** How much of the next card shows at the right edge. */
const PEEK = space[7];
/**
 * Taken after sorting, so the most frequent ones are kept.
 */
const MOST_REACTIONS = 3;

/** Browsers snap by style alone. */
const snapping = isAndroid
  ? null
  : ({ scrollSnapType: 'x mandatory', scrollPaddingLeft: PAGE_PAD } as ViewStyle);
const snapsHere = isAndroid ? null : ({ scrollSnapAlign: 'start' } as ViewStyle);

type AlertSliderProps = {
  alerts: readonly HouseAlertRecord[];
  viewerId: string;
  nameOf: (userId: string) => string;
  avatarOf: (userId: string) => string | null;
  onPress: (alert: HouseAlertRecord) => void;
  label?: string;
};

/** Live alerts, one card at a time. */
export function AlertSlider({ alerts, viewerId, nameOf, avatarOf, onPress, label }: AlertSliderProps) {
  const { width } = useWindowDimensions();
  const several = alerts.length > 1;
  const peek = several ? PEEK : 0;
  // The width of one card. With a window of 390, a page pad of 16 and a peek of 32 it would be 390
  // - 32 - 32 = 326; a single card has no peek and would get 358.
  const page = width - 2 * PAGE_PAD - peek;
  const scroller = useRef<ScrollView>(null);
  const [index, setIndex] = useState(0);
  /** The page of a pressed dot, current until the scroll has come to it or the user scrolls on. */
  const pressed = useRef<number | null>(null);
  const holdTabs = useTabSwipeHold(several);
  // The first alert is taken as the newest, so this relies on the order the caller passes.
  const newest = alerts[0]?.id;
  // A ref, so that the effect below can read the position without running again each time the user
  // returns to the first card.
  const atStart = useRef(true);
  useLayoutEffect(() => {
    // A browser would stay with the card it has snapped to, and leave a newer one out of sight.
    if (newest && atStart.current) scroller.current?.scrollTo({ x: 0, animated: false });
  }, [newest]);
  useEffect(() => {
    atStart.current = index === 0;
  }, [index]);
  // Comes after the hooks, so a list that empties or fills later keeps their order.
  if (!alerts.length) return null;

  // Moves the dot at once and lets the cards follow. Pressing the current dot sets no `pressed`,
  // because there may be no scroll to clear it again.
  const goTo = (next: number) => {
    if (next !== index) pressed.current = next;
    scroller.current?.scrollTo({ x: next * (page + GAP), animated: true });
    setIndex(next);
  };
  // Turns an offset into the nearest card: with a step of 338, an offset of 500 is 1.48 and gives
  // card 1. After a press on dot 3, the passing cards 1 and 2 are ignored, so the marked dot
  // doesn't run back and forth.
  const follow = (offset: number) => {
    const at = Math.round(offset / (page + GAP));
    // Its alert may have been deleted on the way.
    if (pressed.current !== null && pressed.current !== at && pressed.current < alerts.length) return;
    pressed.current = null;
    setIndex(at);
  };
  // Once the user touches or wheels the cards, the scroll position leads again, even if the
  // pressed page was never reached.
  const takeOver = () => {
    pressed.current = null;
  };
  return (
    <View {...holdTabs}>
      <ScrollView
        ref={scroller}
        horizontal
        scrollEnabled={several}
        showsHorizontalScrollIndicator={false}
        snapToInterval={page + GAP}
        snapToAlignment="start"
        decelerationRate="fast"
        disableIntervalMomentum
        scrollEventThrottle={32}
        onScroll={({ nativeEvent }) => follow(nativeEvent.contentOffset.x)}
        onTouchStart={takeOver}
        // Only a browser tells of it.
        {...{ onWheel: takeOver }}
        style={[{ marginHorizontal: -PAGE_PAD }, snapping]}
        contentContainerStyle={{ gap: GAP, paddingLeft: PAGE_PAD, paddingRight: PAGE_PAD + peek }}
      >
        {alerts.map((alert) => (
          <View key={alert.id} style={[{ width: page }, snapsHere]}>
            <AlertCard
              alert={alert}
              viewerId={viewerId}
              name={nameOf(alert.sender)}
              avatarUrl={avatarOf(alert.sender)}
              label={label}
              onPress={() => onPress(alert)}
            />
          </View>
        ))}
      </ScrollView>
      {several && (
        <View style={styles.dots}>
          {alerts.map(({ id }, place) => {
            // The index isn't reset when alerts go away. With index 3 and only two alerts left,
            // this marks the last dot instead of none.
            const current = place === Math.min(index, alerts.length - 1);
            return (
              <Press
                key={id}
                label={`Alert ${place + 1} of ${alerts.length}`}
                selected={current}
                reach={space[2]}
                onPress={() => goTo(place)}
                style={[styles.dot, current && styles.currentDot]}
              />
            );
          })}
        </View>
      )}
    </View>
  );
}

/** A finger on the cards must not move the tabs under them. */
function useTabSwipeHold(active: boolean) {
  const navigation = useNavigation();
  // The last wish sent to the navigator, so that repeated touches don't set the same option again.
  const held = useRef(false);
  const hold = useCallback(
    (wanted: boolean) => {
      if (held.current === wanted) return;
      held.current = wanted;
      navigation.setOptions({ swipeEnabled: !wanted } as object);
    },
    [navigation],
  );
  // If the slider goes away in the middle of a touch, no end of touch arrives, and the tabs would
  // stay locked without this.
  useEffect(() => () => hold(false), [hold]);
  return {
    // With a single alert `active` is false and nothing is held, so a swipe that starts on the
    // card can still change tabs.
    onTouchStart: () => hold(active),
    onTouchEnd: () => hold(false),
    onTouchCancel: () => hold(false),
  };
}

type AlertCardProps = {
  alert: HouseAlertRecord;
  viewerId: string;
  name: string;
  avatarUrl: string | null;
  onPress: () => void;
  label?: string;
};

function AlertCard({ alert, viewerId, name, avatarUrl, onPress, label }: AlertCardProps) {
  const unread = isAlertUnread(alert, viewerId);
  const ended = isAlertExpired(alert);
  // An ended alert loses the highlight and the "New" chip even if the viewer never opened it,
  // though its label still says unread.
  const isNew = unread && !ended;
  return (
    <Press
      label={`Alert from ${name}${unread ? ', unread' : ''}`}
      onPress={onPress}
      style={[styles.card, isNew && styles.newCard, ended && styles.endedCard]}
      pressedStyle={{ opacity: 0.75 }}
    >
      {label && (
        <View style={styles.row}>
          <HoviIcon name="house-alert" size={iconSize.sm} color={colors.accent} active />
          <Text variant="micro" color={colors.accentInk}>
            {label}
          </Text>
        </View>
      )}
      <View style={styles.row}>
        <Avatar size="sm" name={name} imageUrl={avatarUrl} />
        <View style={styles.free}>
          <Text variant="title3" numberOfLines={nameLines()}>
            {name}
            {alert.sender === viewerId && <Text color={colors.textMuted}> (you)</Text>}
          </Text>
          <Text variant="caption" color={colors.textFaint}>
            {alertWhenLabel(alert.created_at)}
          </Text>
        </View>
        {isNew && <Chip label="New" selected />}
        <Icon name="chevron-forward" size={iconSize.sm} color={colors.textFaint} />
      </View>
      <Text numberOfLines={nameLines(3)} style={styles.body}>
        {alert.body}
      </Text>
      <View style={styles.row}>
        <Text variant="caption" color={colors.textFaint} style={styles.free}>
          {alertShownUntilLabel(alert)}
        </Text>
        {reactionCounts(alert)
          .slice(0, MOST_REACTIONS)
          .map(({ emoji, count }) => (
            <Text key={emoji} variant="caption" color={colors.textMuted}>
              {`${emoji} ${count}`}
            </Text>
          ))}
      </View>
    </Press>
  );
}

/**
 * A card and its text grow to fill the height they are given, so beside a longer message the
 * bottom row of a short one still sits at the card's foot. `outlineOffset` is negative to draw the
 * focus outline inside the edge.
 */
const styles = StyleSheet.create({
  card: {
    flexGrow: 1,
    gap: space[3],
    padding: space[4],
    borderRadius: radius.md,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: colors.card,
    outlineOffset: -2,
  },
  newCard: { backgroundColor: colors.accentWash, borderColor: colors.accent },
  endedCard: { backgroundColor: 'transparent', opacity: 0.62 },
  row: { flexDirection: 'row', alignItems: 'center', gap: space[2] },
  free: { flex: 1 },
  body: { flexGrow: 1 },
  dots: { flexDirection: 'row', justifyContent: 'center', gap: space[2], marginTop: space[3] },
  dot: { width: 6, height: 6, borderRadius: 3, backgroundColor: colors.border },
  currentDot: { width: 18, backgroundColor: colors.accent },
});
