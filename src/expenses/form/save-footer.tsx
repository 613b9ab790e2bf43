import type { ReactNode } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Button, PAGE_PAD, space } from '@/ui';
import { useToastsAbove } from '@/ui/toasts';
import type { EditChanges, EditRights } from './edit-rights';

type SaveFooterProps = {
  isNew: boolean;
  rights: EditRights;
  changes: EditChanges;
  /** The amount as text; null without one. */
  amount: string | null;
  /** The trip is over. */
  ended: boolean;
  /** The split waits for lines that are still being read. */
  waiting: boolean;
  busy: boolean;
  onSave: () => void;
  onSaveEdit: () => void;
  /** Asks first, since the change goes to others. */
  onSend: () => void;
  /** Why the button may not work, or may not be meant: in view beside it. */
  children?: ReactNode;
};

/** The one button that ends the form, with what speaks against it. */
export function SaveFooter(props: SaveFooterProps) {
  const { bottom } = useSafeAreaInsets();
  const toastsAbove = useToastsAbove();
  const action = actionOf(props);
  if (!action) return null;
  return (
    <View
      onLayout={toastsAbove}
      style={{
        gap: space[3],
        paddingHorizontal: PAGE_PAD,
        paddingTop: space[3],
        paddingBottom: Math.max(bottom, space[4]),
      }}
    >
      {props.children}
      <Button {...action} loading={props.busy} />
    </View>
  );
}

function actionOf({ isNew, rights, changes, amount, ended, waiting, ...on }: SaveFooterProps) {
  if (isNew) {
    return {
      title: amount ? `Log ${amount}` : 'Log',
      icon: 'log-outline' as const,
      onPress: on.onSave,
      disabled: ended || !amount || waiting,
    };
  }
  if (rights.settled || (rights.lockedRest && !rights.categoryOpen)) return null;
  const disabled = !changes.editChanged || waiting;
  if (rights.needsApproval && changes.restChanged) {
    return { title: `Send request to ${rights.approverNames}`, onPress: on.onSend, disabled };
  }
  return { title: rights.lockedRest ? 'Save category' : 'Save changes', onPress: on.onSaveEdit, disabled };
}
