/*
 * Lays out a full-screen page that introduces a feature: a close button on top, a scrolling middle
 * with the heading and the points, and a foot for the caller's buttons. The page holds no state
 * and decides nothing about where to go next. Its close button and the Android back button both
 * call `onClose`, and the caller takes it from there.
 */
import { type ReactNode, useEffect } from 'react';
import { BackHandler, ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { colors, PAGE_PAD, radius, space, Text } from '@/ui';
import { HeaderIconButton } from '@/ui/header-buttons';
import { HoviIcon, type HoviIconName } from '@/ui/hovi-icon';

/**
 * The title doubles as the React key in the list, so titles must differ within one page.
 */
export type IntroPoint = { icon: HoviIconName; title: string; body: string };

/** What a feature does, told on one page, with the ways on at its foot. */
export function IntroPage({
  eyebrow,
  title,
  body,
  points,
  onClose,
  children,
}: {
  eyebrow: string;
  title: string;
  body: string;
  points: readonly IntroPoint[];
  /**
   * Best kept stable with useCallback, because a new function makes the back-button effect remove
   * its listener and add another.
   */
  onClose: () => void;
  /** The buttons. */
  children: ReactNode;
}) {
  const safe = useSafeAreaInsets();
  useEffect(() => {
    const pressed = BackHandler.addEventListener('hardwareBackPress', () => {
      onClose();
      // Returning true marks the press as handled, so neither listeners registered earlier nor the
      // system's default back action run after `onClose`.
      return true;
    });
    return () => pressed.remove();
  }, [onClose]);

  // The insets are padding on the outer view, and the foot sits outside the ScrollView, so the
  // buttons stay in view while long content scrolls between them and the close button.
  return (
    <View style={[styles.screen, { paddingTop: safe.top, paddingBottom: safe.bottom }]}>
      <View style={styles.top}>
        <HeaderIconButton icon="close" label="Close" onPress={onClose} />
      </View>
      <ScrollView contentContainerStyle={styles.content}>
        <View style={styles.words}>
          <Text variant="micro" color={colors.accentInk}>
            {eyebrow}
          </Text>
          <Text variant="title1" role="heading">
            {title}
          </Text>
          <Text color={colors.textMuted}>{body}</Text>
        </View>
        {points.map((point) => (
          <View key={point.title} style={styles.point}>
            <View style={styles.disc}>
              <HoviIcon name={point.icon} size={24} />
            </View>
            <View style={styles.pointWords}>
              <Text variant="bodyStrong">{point.title}</Text>
              <Text variant="caption" color={colors.textMuted}>
                {point.body}
              </Text>
            </View>
          </View>
        ))}
      </ScrollView>
      <View style={styles.foot}>{children}</View>
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.bg },
  top: { alignItems: 'flex-end', paddingHorizontal: space[3], paddingTop: space[2] },
  content: { flexGrow: 1, justifyContent: 'center', gap: space[5], padding: PAGE_PAD },
  words: { gap: space[2], marginBottom: space[3] },
  point: { flexDirection: 'row', gap: space[4], alignItems: 'center' },
  disc: {
    width: 52,
    height: 52,
    borderRadius: radius.full,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.card,
  },
  pointWords: { flex: 1, gap: 2 },
  foot: { gap: space[2], paddingHorizontal: PAGE_PAD, paddingVertical: space[4] },
});
