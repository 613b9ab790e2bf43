import type { ComponentPropsWithRef } from 'react';
import { Text } from 'react-native';

export type PlatformTextProps = ComponentPropsWithRef<typeof Text>;

/** The platform's text element. Its browser twin adds what the phone's text can do by itself. */
export const PlatformText = Text;
