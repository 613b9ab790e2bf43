import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { hideToast, subscribeToast, type ToastRecord } from '@/ui/interaction/toasts';
import { Toast } from '@/ui/toast';
import { space } from '@/ui/tokens';
import { SuccessToast } from './success-toast';

/** Draws the app's one toast above the bottom edge; everything beside it stays within reach. */
export function ToastHost() {
  const { bottom } = useSafeAreaInsets();
  const [toast, setToast] = useState<ToastRecord | null>(null);
  useEffect(() => subscribeToast(setToast), []);

  const place = { bottom: bottom + space[4] };
  return (
    <View style={layer.over}>
      {toast?.success ? (
        <SuccessToast key={toast.id} toast={toast} style={place} />
      ) : (
        toast && (
          <Toast
            key={toast.id}
            message={toast.message}
            action={toast.action}
            onHide={() => hideToast(toast.id)}
            style={place}
          />
        )
      )}
    </View>
  );
}

// Browsers understand "box-none" only in a style sheet.
const layer = StyleSheet.create({ over: { position: 'absolute', inset: 0, pointerEvents: 'box-none' } });
