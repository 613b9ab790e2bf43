/*
 * Shows the current service notice, if there is one, as a card with an optional title, link and
 * close button. The outer component takes the notice and the dismiss function from the hook, and
 * the inner one draws them in the colours of the notice's tone. Pressing close hands the id back
 * to the hook, whose next answer is another notice or null, and null takes the card away.
 */
import { useIsFocused } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { FadeIn, FadeOut } from 'react-native-reanimated';
import { webLink } from '@/platform/web-link';
import { colors, duration, iconSize, PAGE_PAD, radius, space, Text } from '@/ui';
import { reduceMotion } from '@/ui/base/motion';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';
import type { ServiceNotice } from './notice-rules';
import { useServiceNotice } from './use-service-notice';

/** The maker's present word to everybody, the same under every tab. */
export function ServiceNoticeBanner({ tabIndex }: { tabIndex: number }) {
  const focused = useIsFocused();
  // Joined into one string, so that a change of either part, as from 'true:0' to 'false:0', is a
  // new trigger and asks for newer notices, within the hook's limit of one fetch a minute.
  const { notice, dismiss } = useServiceNotice(`${focused}:${tabIndex}`);
  // The key makes another notice a new Banner, which mounts afresh and fades in instead of
  // swapping its text in place.
  return notice && <Banner key={notice.id} notice={notice} onDismiss={() => dismiss(notice.id)} />;
}

/**
 * Has an entry for both tones that normalizeNotice can give; a further tone needs one here, or the
 * look-up in Banner finds nothing.
 */
const TONES = {
  warning: {
    icon: 'warning-outline',
    ink: colors.accentInk,
    link: colors.accentInk,
    box: { backgroundColor: colors.accentWash },
  },
  info: {
    icon: 'information-circle-outline',
    ink: colors.textMuted,
    link: colors.text,
    box: {
      backgroundColor: colors.card,
      borderWidth: StyleSheet.hairlineWidth,
      borderColor: colors.border,
    },
  },
} as const;

function Banner({ notice, onDismiss }: { notice: ServiceNotice; onDismiss: () => void }) {
  const { title, message, link_url: link, link_label: label, dismissible } = notice;
  const tone = TONES[notice.tone];
  // Kept in state, so that what held at mounting decides both the entrance and the exit of this
  // banner.
  const [still] = useState(reduceMotion);
  return (
    <Animated.View
      entering={still ? undefined : FadeIn.duration(duration.base)}
      exiting={still ? undefined : FadeOut.duration(duration.fast)}
      style={{ paddingHorizontal: PAGE_PAD, paddingBottom: space[2] }}
    >
      <View
        accessibilityRole="alert"
        style={[
          {
            flexDirection: 'row',
            alignItems: 'flex-start',
            gap: space[3],
            paddingVertical: space[3],
            paddingLeft: space[4],
            paddingRight: dismissible ? space[2] : space[4],
            borderRadius: radius.md,
          },
          tone.box,
        ]}
      >
        <Icon name={tone.icon} size={iconSize.md} color={tone.ink} />
        <View style={{ flex: 1, gap: space[1] }}>
          {title && <Text variant="bodyStrong">{title}</Text>}
          <Text variant="caption">{message}</Text>
          {link && (
            <Text
              variant="caption"
              color={tone.link}
              accessibilityRole="link"
              style={{ alignSelf: 'flex-start', textDecorationLine: 'underline' }}
              {...webLink(link)}
            >
              {label ?? 'Learn more'}
            </Text>
          )}
        </View>
        {dismissible && (
          <Press label="Dismiss notice" reach={8} onPress={onDismiss} pressedStyle={{ opacity: 0.6 }}>
            <Icon name="close" size={iconSize.sm} color={colors.textMuted} />
          </Press>
        )}
      </View>
    </Animated.View>
  );
}
