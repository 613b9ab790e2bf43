import { type Href, router } from 'expo-router';
import { pressedOpacity } from '@/ui';
import { Press } from '@/ui/controls/press';
import { AttentionCard, AttentionLine } from './attention-card';
import type { RequestLine } from './change-requests';

/** What housemates ask to change about the house's expenses. */
export function ChangeRequestsCard({ lines }: { lines: readonly RequestLine[] }) {
  return (
    <AttentionCard icon="create-outline" title="CHANGE REQUESTED">
      {lines.map(({ id, text, isToReview, href }) => (
        <Press
          key={id}
          label={isToReview ? `${text}. Review` : text}
          onPress={() => router.push(href as Href)}
          pressedStyle={{ opacity: pressedOpacity }}
        >
          <AttentionLine text={text} action={isToReview ? 'Review' : undefined} />
        </Press>
      ))}
    </AttentionCard>
  );
}
