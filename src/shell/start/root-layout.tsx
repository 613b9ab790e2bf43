// First of all: a browser tells of a way back in the order of listening, and layers hear of it before the router.
import { colors } from '@/ui';
import '@/platform/layers';
import '@/platform/assisted';
import '@/platform/phone-column';
import '@/ui/base/page-style';
import { useNavigationContainerRef } from 'expo-router';
import { StatusBar } from 'expo-status-bar';
import { type ReactNode, useEffect } from 'react';
import { View } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { KeyboardProvider } from 'react-native-keyboard-controller';
import { initCrashReporting, navigationIntegration, withCrashReports } from '@/core/crash-reports';
import { startRilvaReporting } from '@/core/diagnostics/reporting';
import { getReporterId } from '@/core/feedback-service/reporter-id';
import { InboxProvider } from '@/core/inbox/unread-count';
import { SessionProvider } from '@/core/session/session-provider';
import { initAnalytics } from '@/core/statistics/usage-statistics';
import { navigateOncePerPress } from '@/platform/once-per-press';
import { BEHIND_SHEETS } from '@/platform/page-focus';
import { plainStore } from '@/platform/plain-store';
import { randomBytes } from '@/platform/random';
import { AppAlertProvider } from '@/shell/alerts/app-alert-provider';
import { Gate } from '@/shell/gate/gate';
import { AppStack } from '@/shell/navigation/app-stack';
import { ToastHost } from '@/shell/toasts/toast-host';
import { NameTipHost } from '@/shell/touch/name-tip-host';
import { useRootReducedMotion } from '@/ui/base/motion';
import { hideSplash, holdSplash } from './splash';
import { useInter } from './use-inter';
import { useOtaUpdates } from './use-ota-updates';

/**
 * The longest the start picture stays up when nothing else has hidden it.
 */
const SPLASH_FAILSAFE_MS = 6000;

// These four run once as the module loads, before RootLayout first renders. The splash in
// particular must be held this early, or the platform takes it down by itself before there is
// anything to show.
initCrashReporting();
initAnalytics();
holdSplash();
navigateOncePerPress();

type RootLayoutProps = {
  /** Drawn above every screen, under the toasts. */
  children?: ReactNode;
};

/** The whole app: what runs as long as it does, and the screens inside. */
export const RootLayout = withCrashReports(function RootLayout({ children }: RootLayoutProps) {
  useEffect(() => {
    // Set above the early return for the fonts, so it also runs while they are still loading. If
    // the picture is already gone by then, hideSplash does nothing.
    const failsafe = setTimeout(hideSplash, SPLASH_FAILSAFE_MS);
    return () => clearTimeout(failsafe);
  }, []);

  const navigation = useNavigationContainerRef();
  useEffect(() => {
    // Without an integration the optional call skips the registration.
    if (navigation) navigationIntegration?.registerNavigationContainer(navigation);
  }, [navigation]);

  // Whatever function this returns becomes the effect's cleanup. The reporter id is passed as a
  // function, so it is not looked up here but when the reporting calls for it.
  useEffect(() => startRilvaReporting({ getReporterId: () => getReporterId(plainStore, randomBytes) }), []);

  // Also true when loading failed, so a font error does not keep the screens away.
  const fontsDone = useInter();
  useRootReducedMotion();
  useOtaUpdates();

  // Hooks belong above this line: one placed below would be skipped until the fonts are done, and
  // React needs the same hooks in each render.
  if (!fontsDone) return <View style={{ flex: 1, backgroundColor: colors.bg }} />;
  // The nesting decides who can use what: the inbox, the alerts, the gate and the screens are
  // inside the session provider, and not the other way round. ToastHost comes after the
  // BEHIND_SHEETS view and beside it, so toasts are drawn over the screens and the children and
  // stay outside what that id marks.
  return (
    <GestureHandlerRootView>
      <KeyboardProvider>
        <SessionProvider>
          <InboxProvider>
            <AppAlertProvider>
              <Gate>
                <StatusBar style="dark" />
                <NameTipHost>
                  <View id={BEHIND_SHEETS} style={{ flex: 1 }}>
                    <AppStack />
                    {children}
                  </View>
                  <ToastHost />
                </NameTipHost>
              </Gate>
            </AppAlertProvider>
          </InboxProvider>
        </SessionProvider>
      </KeyboardProvider>
    </GestureHandlerRootView>
  );
});
