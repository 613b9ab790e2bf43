import { type ComponentType, useEffect } from 'react';
import { View } from 'react-native';
import { rilvaWall } from '@/core/diagnostics/trail';
import { goBackOr } from '@/shell/navigation/leave';
import { colors } from '@/ui';

/** The screen of a route, or the way back while its feature is not open in this build. */
export const parked = (launched: boolean, screen: ComponentType): ComponentType =>
  launched ? screen : SentBack;

/** Sends the user back to where they came from. */
export function SentBack() {
  useEffect(() => {
    rilvaWall('Feature not open: sent back');
    goBackOr('/');
  }, []);
  return <View style={{ flex: 1, backgroundColor: colors.bg }} />;
}
