import { addDays, todayStr } from '@/money/dates';
import { rowDate } from '@/money/row-text';
import { onBandOf } from '@/shell/tabs/section-band';
import { Hero, TAB_HERO } from '@/ui';
import { activityChipText } from '@/ui/headers/hero-chip-text';

type SpentHeroProps = {
  period: { total: number; count: number; since: string | null };
  currency: string;
};

const BAND = onBandOf('activity');

/** What the house has spent since it last settled up. */
export function SpentHero({ period, currency }: SpentHeroProps) {
  return (
    <Hero
      label="Spent this period"
      labelColor={BAND.muted}
      dollars={period.total}
      currency={currency}
      color={BAND.text}
      variant="title1"
      block={TAB_HERO}
      chip={activityChipText(sinceText(period.since), period.count)}
    />
  );
}

function sinceText(since: string | null, today = todayStr()): string {
  if (!since) return 'All time';
  if (since === today) return 'Today';
  if (since === addDays(today, -1)) return 'Since yesterday';
  return `Since ${rowDate(since)}`;
}
