/*
 * Draws the pill with a period's days and the pill with its status. `PeriodPill` takes the status
 * as a finished node and sets it beside itself, so the caller chooses its label and tone; `tall`
 * gives both the same height. `StatusPill` also works alone, as in a list row, where its padding
 * sets the height.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { colors, iconSize, MAX_FONT_SCALE_TIGHT, Row, radius, space, Text } from '@/ui';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';

/** Of the period's pill, and of the status beside it. */
const PILL_HEIGHT = 34;

/**
 * `ink` colours the text and the tick, `fill` the background. The keys are also the type of
 * `tone`, so a tone added here is accepted by `StatusPill` at once.
 */
const TONES = {
  positive: { ink: colors.positive, fill: colors.positiveWash },
  accent: { ink: colors.accentInk, fill: colors.accentWash },
  neutral: { ink: colors.textMuted, fill: colors.sunk },
};

type StatusPillProps = {
  label: string;
  tone: keyof typeof TONES;
  /** As high as a `PeriodPill`, to stand beside one. */
  tall?: boolean;
};

/** A positive one has a tick. */
export function StatusPill({ label, tone, tall = false }: StatusPillProps) {
  const { ink, fill } = TONES[tone];
  // `styles.tall` has to come last: its fixed height and zero vertical padding override the
  // padding in `styles.status`. The limit on font scaling keeps enlarged text from outgrowing that
  // height.
  return (
    <View style={[styles.status, { backgroundColor: fill }, tall && styles.tall]}>
      {tone === 'positive' && <Icon name="checkmark" size={iconSize.sm} color={ink} />}
      <Text variant="micro" color={ink} maxFontSizeMultiplier={MAX_FONT_SCALE_TIGHT}>
        {label}
      </Text>
    </View>
  );
}

type PeriodPillProps = {
  label: string;
  /** Lets the user choose another period. */
  onPress?: () => void;
  /**
   * Pass a `StatusPill` with `tall`, or the two heights differ.
   */
  status?: ReactNode;
};

/** The days of the period on show. */
export function PeriodPill({ label, onPress, status }: PeriodPillProps) {
  // Shared by the pressable and the plain pill, so they differ only in the chevron, which shows
  // when there is something to choose. Long labels are cut to one line, as the pill's height is
  // fixed.
  const content = (
    <>
      <Icon name="calendar-outline" size={iconSize.sm} color={colors.text} />
      <Text
        variant="bodyStrong"
        accessibilityRole="header"
        numberOfLines={1}
        maxFontSizeMultiplier={MAX_FONT_SCALE_TIGHT}
        style={{ flexShrink: 1 }}
      >
        {label}
      </Text>
      {onPress && <Icon name="chevron-down" size={iconSize.sm} color={colors.textMuted} />}
    </>
  );
  // The row wraps, so on a narrow screen the status moves below the days, with the same gap.
  return (
    <Row style={{ flexWrap: 'wrap', justifyContent: 'center', gap: space[2] }}>
      {onPress ? (
        <Press
          label={`${label}. Choose a period`}
          reach={space[2]}
          onPress={onPress}
          style={styles.period}
          pressedStyle={{ backgroundColor: colors.borderStrong }}
        >
          {content}
        </Press>
      ) : (
        <View style={styles.period}>{content}</View>
      )}
      {status}
    </Row>
  );
}

const styles = StyleSheet.create({
  status: {
    alignSelf: 'center',
    flexDirection: 'row',
    alignItems: 'center',
    gap: space[1],
    paddingVertical: space[1],
    paddingHorizontal: space[3],
    borderRadius: radius.full,
  },
  tall: { height: PILL_HEIGHT, paddingVertical: 0 },
  period: {
    height: PILL_HEIGHT,
    flexShrink: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: space[2],
    paddingHorizontal: space[3],
    borderRadius: radius.full,
    backgroundColor: colors.border,
  },
});
