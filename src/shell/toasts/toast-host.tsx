/*
 * Joins two separate sources on one layer over the app: the current toast, copied into state by a
 * subscription, and the undo toast, read straight from its store. Both stand in a column above the
 * bottom edge, lifted by whichever of the safe area, the floor and the room for a field is
 * largest. The toast's kind decides which component draws it.
 */
import { useEffect, useLayoutEffect, useState, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { KeyboardStickyView } from 'react-native-keyboard-controller';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { whenSessionEnds } from '@/core/session/session-end';
import { PAGE_PAD, space, Toast } from '@/ui';
import {
  clearToast,
  hideToast,
  roomForField,
  subscribeToast,
  ToastMotion,
  type ToastRecord,
  UndoToast,
  undoStore,
  useToastFloor,
} from '@/ui/toasts';
import { SuccessToast } from './success-toast';

// Registered once when the module loads, not per mounted host. Both stores live outside React, so
// without this a message or an undo step of one session would still be there in the next.
whenSessionEnds(() => {
  clearToast();
  undoStore.clear();
});

/** Draws the app's one toast, and under it the one that undoes a step; all beside them stays within reach. */
export function ToastHost() {
  const { bottom } = useSafeAreaInsets();
  const floor = useToastFloor();
  const [toast, setToast] = useState<ToastRecord | null>(null);
  // The subscription's return value goes back to React as the effect's cleanup.
  useEffect(() => subscribeToast(setToast), []);
  const undo = useSyncExternalStore(undoStore.subscribe, undoStore.current, undoStore.current);
  const [fieldRoom, setFieldRoom] = useState(0);
  // Runs before the screen is painted, so a new toast doesn't first show at the old height. With
  // neither toast present the last room is simply kept, as nothing is drawn there.
  useLayoutEffect(() => {
    if (toast || undo) setFieldRoom(roomForField(floor));
  }, [toast, undo, floor]);

  return (
    <View style={styles.layer}>
      <View style={[styles.column, { bottom: Math.max(bottom, floor, fieldRoom) + space[4] }]}>
        <KeyboardStickyView offset={{ opened: bottom }} style={styles.toasts}>
          {toast && (
            <ToastMotion>
              {toast.success ? (
                <SuccessToast key={toast.id} toast={toast} />
              ) : (
                <Toast
                  key={toast.id}
                  message={toast.message}
                  action={toast.action}
                  onHide={() => hideToast(toast.id)}
                />
              )}
            </ToastMotion>
          )}
          {undo && (
            <ToastMotion>
              <UndoToast key={undo.id} toast={undo} />
            </ToastMotion>
          )}
        </KeyboardStickyView>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  // Browsers understand "box-none" only in a style sheet.
  layer: { position: 'absolute', inset: 0, zIndex: 1000, pointerEvents: 'box-none' },
  column: {
    position: 'absolute',
    left: PAGE_PAD,
    right: PAGE_PAD,
    pointerEvents: 'box-none',
  },
  toasts: { gap: space[2] },
});
