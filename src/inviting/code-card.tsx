import { useState } from 'react';
import { copyText } from '@/platform/clipboard';
import { Card, Chip, space, Text } from '@/ui';

/** A code in large letters, to be read out or copied. Drawn anew with each code, it forgets that the last was copied. */
export function CodeCard({ code, disabled = false }: { code: string; disabled?: boolean }) {
  const [copied, setCopied] = useState(false);
  return (
    <Card pad="compact" style={{ flexDirection: 'row', alignItems: 'center', gap: space[3] }}>
      <Text variant="display" tabular selectable numberOfLines={1} adjustsFontSizeToFit style={{ flex: 1 }}>
        {code}
      </Text>
      <Chip
        label={copied ? 'Copied' : 'Copy'}
        icon={copied ? 'checkmark' : 'copy-outline'}
        disabled={disabled}
        onPress={() => void copyText(code).then(setCopied, () => {})}
      />
    </Card>
  );
}
