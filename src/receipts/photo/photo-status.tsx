/** Small notes of a form about the photo that fills it. */

import type { ReactNode } from 'react';
import { ActivityIndicator } from 'react-native';
import { colors, iconSize, Row, space, Text } from '@/ui';
import { Icon } from '@/ui/icons/icon';
import { PHOTO_FAILURE_NOTE } from '../reading/photo-fill';
import type { PhotoReadState } from './use-photo-read';

/** That a photo is being read, or that it couldn't be. */
export function PhotoStatus({ state }: { state: PhotoReadState }) {
  if (state.status === 'reading') {
    return (
      <Note lead={<ActivityIndicator size="small" color={colors.textMuted} />}>
        {state.closer ? 'Taking a closer look…' : 'Reading your photo…'}
      </Note>
    );
  }
  if (state.status !== 'failed') return null;
  return (
    <Note lead={<Icon name="information-circle-outline" size={iconSize.sm} color={colors.textMuted} />}>
      {PHOTO_FAILURE_NOTE[state.failure]}
    </Note>
  );
}

function Note({ lead, children }: { lead: ReactNode; children: string }) {
  return (
    <Row aria-live="polite" style={{ gap: space[2] }}>
      {lead}
      <Text variant="caption" color={colors.textMuted} style={{ flex: 1 }}>
        {children}
      </Text>
    </Row>
  );
}

/** Stands for the lines of a receipt until they are read. */
export function ReadingItems() {
  return (
    <Row aria-live="polite" style={{ gap: space[2], paddingVertical: space[3] }}>
      <ActivityIndicator size="small" color={colors.textMuted} />
      <Text color={colors.textMuted}>Reading items…</Text>
    </Row>
  );
}

/** Beside a field that a photo filled. */
export function FromPhoto({ onDark = false }: { onDark?: boolean }) {
  const ink = onDark ? colors.onNavyMuted : colors.textMuted;
  return (
    <Row style={{ gap: 3 }}>
      <Icon name="sparkles-outline" size={12} color={ink} />
      <Text variant="micro" color={ink}>
        From photo
      </Text>
    </Row>
  );
}

/** Under a field that a photo left empty. */
export function AskLine({ children, onDark = false }: { children: ReactNode; onDark?: boolean }) {
  const ink = onDark ? colors.onNavy : colors.accentInk;
  return (
    <Row style={{ gap: space[1] }}>
      <Icon name="pencil-outline" size={iconSize.sm} color={ink} />
      <Text variant="caption" color={ink} style={{ flexShrink: 1 }}>
        {children}
      </Text>
    </Row>
  );
}
