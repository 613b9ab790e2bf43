import { Sheet } from '../sheets/sheet';
import { ConfirmPanel, type ConfirmPanelProps } from './confirm-panel';

type ConfirmSheetProps = ConfirmPanelProps & {
  visible: boolean;
  /** When the dismiss button does more than closing the sheet. */
  onDismissButton?: () => void;
};

/** A question in a bottom sheet of its own, which stays while its step runs. */
export function ConfirmSheet({ visible, onDismissButton, ...panel }: ConfirmSheetProps) {
  return (
    <Sheet
      visible={visible}
      onClose={panel.onDismiss}
      dismissible={!panel.busy}
      label={panel.title}
      title={panel.card ? undefined : panel.title}
    >
      <ConfirmPanel {...panel} onDismiss={onDismissButton ?? panel.onDismiss} />
    </Sheet>
  );
}
