/*
 * Builds the root navigator from the SCREENS table, which it reads twice. One pass registers a
 * Stack.Screen per entry with options fitted to the platform; the other runs in the layout of each
 * drawn route and wraps it, from the outside in, in focus handling, frame, confirm host and error
 * boundary.
 */
import { Stack } from 'expo-router';
import { ConfirmScreenHost } from '@/shell/confirm';
import { FailureBoundary } from '@/shell/fallback/failure-boundary';
import { InFront } from './in-front';
import { STACK_DEFAULTS } from './presentation';
import { onThisPlatform, ScreenFrame } from './screen-frame';
import { SCREENS } from './screens';

/** The root stack: every screen of the app but the tabs' own pages. */
export function AppStack() {
  return (
    <Stack
      screenOptions={STACK_DEFAULTS}
      screenLayout={({ route, children }) => {
        // Later spreads win: 'inbox' keeps headerShown false but slides in from the right. A route
        // without an entry adds nothing and gets the bare defaults.
        const presentation = { ...STACK_DEFAULTS, ...SCREENS[route.name] };
        return (
          <InFront holds={route.name === '(tabs)'}>
            <ScreenFrame presentation={presentation}>
              <ConfirmScreenHost>
                <FailureBoundary tags={{ where: 'route-error-boundary' }}>{children}</FailureBoundary>
              </ConfirmScreenHost>
            </ScreenFrame>
          </InFront>
        );
      }}
    >
      {Object.entries(SCREENS).map(([name, presentation]) => (
        <Stack.Screen key={name} name={name} options={onThisPlatform(presentation)} />
      ))}
    </Stack>
  );
}
