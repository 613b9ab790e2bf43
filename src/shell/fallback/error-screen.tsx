import type { ErrorBoundaryProps } from 'expo-router';
import { useEffect } from 'react';
import { View } from 'react-native';
import { reportHandled } from '@/core/crash-reports';
import { colors, EmptyState } from '@/ui';

const ERROR_SCREEN_TITLE = 'Something went wrong';
const ERROR_SCREEN_HINT = 'This screen couldn’t open. Try again.';

/** In place of a screen that failed to draw. */
export function ErrorScreen({ onRetry }: { onRetry: () => void }) {
  return (
    <View style={{ flex: 1, justifyContent: 'center', backgroundColor: colors.bg }}>
      <EmptyState
        ghost="page"
        badge="?"
        title={ERROR_SCREEN_TITLE}
        hint={ERROR_SCREEN_HINT}
        action={{ title: 'Retry', onPress: onRetry }}
      />
    </View>
  );
}

/** What the router draws in place of a route that fails. */
export const ErrorBoundary = (props: ErrorBoundaryProps) => (
  <RouteFailure {...props} where="route-error-boundary" />
);

/** The same for the tabs as a whole; each of them also holds its own failures. */
export const TabsErrorBoundary = (props: ErrorBoundaryProps) => (
  <RouteFailure {...props} where="tabs-error-boundary" />
);

function RouteFailure({ error, retry, where }: ErrorBoundaryProps & { where: string }) {
  useEffect(() => reportHandled(error, { where }), [error, where]);
  return <ErrorScreen onRetry={retry} />;
}
