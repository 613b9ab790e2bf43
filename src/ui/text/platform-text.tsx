import type { ComponentPropsWithRef } from 'react';
import { Text } from 'react-native';

export type PlatformTextProps = ComponentPropsWithRef<typeof Text>;

/**
 * The platform's text element, which knows `aria-live` by another name only. Its browser twin adds what the phone's text
 * can do by itself.
 */
export function PlatformText({ 'aria-live': live, ...props }: PlatformTextProps) {
  return <Text accessibilityLiveRegion={live === 'off' ? 'none' : live} {...props} />;
}
