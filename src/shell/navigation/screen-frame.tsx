/*
 * Wraps each screen on the phone and tells its content two things by context: whether it can still
 * be seen, and, inside a sheet, how many points of that sheet lie below the edge of the window.
 * The first comes from the navigator's routes, the second from the measured height and the detent
 * that the native sheet last settled on. Screens that are not sheets get no extra view.
 */
import { useNavigation } from 'expo-router';
import { NavigationRouteContext, useNavigationState } from 'expo-router/react-navigation';
import { type ReactNode, useContext, useEffect, useState } from 'react';
import { useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { colors, space } from '@/ui';
import { InSightContext } from '@/ui/base/in-front';
import { Press } from '@/ui/controls/press';
import { SheetPartBelow } from '@/ui/sheets/sheet-scroll';
import { goBackOr } from './leave';
import type { Presentation } from './presentation';
import { SCREENS } from './screens';

type ScreenFrameProps = { presentation: Presentation; children: ReactNode };

/** The phone draws its own sheets, all but their grabber. */
export function ScreenFrame({ presentation, children }: ScreenFrameProps) {
  const own = useContext(NavigationRouteContext)?.key;
  const inSight = useNavigationState(({ routes, index }) => {
    const place = routes.findIndex(({ key }) => key === own);
    // A screen stays in sight while only sheets lie over it; for the one in front the slice is
    // empty, so the answer is true. Without the check on place, a missing key (-1) would make the
    // slice start at the bottom of the stack.
    return place >= 0 && routes.slice(place + 1, index + 1).every(({ name }) => isSheet(SCREENS[name]));
  });
  return (
    <InSightContext value={inSight}>
      {isSheet(presentation) ? (
        <SheetInside detents={presentation.sheetAllowedDetents}>{children}</SheetInside>
      ) : (
        children
      )}
    </InSightContext>
  );
}

const isSheet = (screen?: Presentation) => screen?.presentation === 'formSheet';

/**
 * The native stack draws form sheets itself, so the options pass unchanged; the web counterpart
 * turns them into transparent modals.
 */
export const onThisPlatform = (presentation: Presentation): Presentation => presentation;

type SheetInsideProps = { detents: Presentation['sheetAllowedDetents']; children: ReactNode };

function SheetInside({ detents, children }: SheetInsideProps) {
  const { top } = useSafeAreaInsets();
  const { height: window } = useWindowDimensions();
  // A first estimate, until onLayout reports the real height.
  const [height, setHeight] = useState(window - top);
  const [detent, setDetent] = useState(0);
  const navigation = useNavigation<SheetNavigation>();
  useEffect(
    () =>
      navigation.addListener('sheetDetentChange', ({ data: { index, stable } }) => {
        // Events during a drag are not stable and would change the value before the sheet has
        // settled. A negative index names no entry in the detents.
        if (stable && index >= 0) setDetent(index);
      }),
    [navigation],
  );
  const heights = Array.isArray(detents) ? detents : null;
  // A sheet fitted to its content has no list of detents, so its part is 1 and nothing counts as
  // below.
  const part = heights?.[detent] ?? 1;
  return (
    <SheetPartBelow value={height * (1 - part)}>
      <View
        collapsable={false}
        style={heights && { flex: 1 }}
        onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
      >
        <Press
          label="Dismiss sheet"
          onPress={() => goBackOr('/')}
          reach={space[2]}
          style={{ alignSelf: 'center', padding: space[2] }}
        >
          <View style={{ width: 36, height: 5, borderRadius: 3, backgroundColor: colors.borderStrong }} />
        </Press>
        {children}
      </View>
    </SheetPartBelow>
  );
}

type SheetNavigation = {
  addListener: (
    event: 'sheetDetentChange',
    listener: (event: { data: { index: number; stable: boolean } }) => void,
  ) => () => void;
};
