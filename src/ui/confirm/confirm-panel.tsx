import { View } from 'react-native';
import { SHEET_WORDS } from '@/platform/page-focus';
import { useLargeLetters } from '../base/font-scale';
import { Row } from '../base/row';
import { colors, isAndroid, space } from '../base/tokens';
import { Button } from '../controls/button';
import { ErrorText } from '../text/error-text';
import { Text } from '../text/text';
import { DeleteCard } from './delete-card';
import type { ConfirmCard } from './entry';

export type ConfirmPanelProps = {
  /** Shown with a card only; else the sheet around the panel has it. */
  title?: string;
  card?: ConfirmCard;
  body?: string;
  action: string;
  dismiss: string;
  destructive?: boolean;
  /** The step is running: nothing can be pressed. */
  busy?: boolean;
  /** Why the step failed. */
  failure?: string | null;
  onAction: () => void;
  onDismiss: () => void;
};

/** The inside of a confirmation, for any sheet. */
export function ConfirmPanel(props: ConfirmPanelProps) {
  const { title, card, body, action, dismiss, destructive, busy, failure, onAction, onDismiss } = props;
  const go = {
    title: action,
    variant: destructive ? ('danger' as const) : ('primary' as const),
    loading: busy,
    onPress: onAction,
  };
  const leave = { title: dismiss, disabled: busy, onPress: onDismiss };
  // Two words in large letters don't fit side by side.
  const stacked = useLargeLetters() || card !== undefined;
  const buttons = stacked ? (
    <View style={{ gap: space[1] }}>
      <Button {...go} />
      <Button {...leave} variant="ghost" />
    </View>
  ) : (
    <Row style={{ gap: space[3] }}>
      <Button {...leave} variant="secondary" style={half} />
      <Button {...go} style={half} />
    </Row>
  );

  if (card) {
    return (
      <>
        <View style={{ alignItems: 'center', paddingHorizontal: space[2], marginBottom: space[5] }}>
          <DeleteCard card={card} />
          {title && (
            <Text
              variant="title3"
              accessibilityRole="header"
              // A browser's dialog brings a heading of its own for screen readers, with the same words.
              aria-hidden={!isAndroid}
              style={{ textAlign: 'center' }}
            >
              {title}
            </Text>
          )}
          {body && (
            <Text
              id={SHEET_WORDS}
              color={colors.textMuted}
              style={{ textAlign: 'center', marginTop: space[2] }}
            >
              {body}
            </Text>
          )}
        </View>
        <Failure text={failure} />
        {buttons}
      </>
    );
  }
  return (
    <>
      {body && (
        <Text
          id={SHEET_WORDS}
          color={colors.textMuted}
          style={{ textAlign: 'center', marginBottom: space[5] }}
        >
          {body}
        </Text>
      )}
      <Failure text={failure} />
      {buttons}
    </>
  );
}

const half = { flex: 1 };

function Failure({ text }: { text?: string | null }) {
  if (!text) return null;
  return <ErrorText style={{ textAlign: 'center', marginBottom: space[3] }}>{text}</ErrorText>;
}
