import { View } from 'react-native';
import { blend } from '../base/palette';
import { colors, space } from '../base/tokens';
import { Button } from '../controls/button';
import { Text } from '../text/text';
import { Ghost, type GhostKind } from './ghost';

/** For a title that nothing hangs on. */
export const SOFT_TITLE = blend(colors.card, colors.text, 0.7);

type EmptyStateProps = {
  ghost?: GhostKind;
  badge?: string;
  title: string;
  hint?: string;
  action?: { title: string; onPress: () => void };
};

/** What a list or a page shows when it has nothing to show. */
export function EmptyState({ ghost = 'rows', badge = '0', title, hint, action }: EmptyStateProps) {
  return (
    <View style={{ alignItems: 'center', paddingVertical: space[8], paddingHorizontal: space[6] }}>
      <Ghost kind={ghost} badge={badge} />
      <Text variant="title3" color={SOFT_TITLE} style={centred}>
        {title}
      </Text>
      {hint && (
        <Text variant="caption" color={colors.textMuted} style={[centred, { marginTop: space[2] }]}>
          {hint}
        </Text>
      )}
      {action && (
        <Button
          title={action.title}
          onPress={action.onPress}
          variant="secondary"
          small
          style={{ marginTop: space[5] }}
        />
      )}
    </View>
  );
}

/** Browsers would let a long name run out of the page on both sides. */
const centred = { maxWidth: '100%', textAlign: 'center' } as const;
