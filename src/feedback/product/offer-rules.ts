import { MONTHS } from '@/money/month-names';
import type { OfferRecord } from './product-data';

const AVAILABILITY: Readonly<Record<string, string>> = {
  online: 'Online only',
  in_store: 'In-store only',
  both: 'In-store / online',
};

/** Until the end of its last day. */
export const isRunning = ({ ends_on }: Pick<OfferRecord, 'ends_on'>, today: string) =>
  !ends_on || ends_on >= today;

/** "Corner Books · Online only · Until 5 March" */
export function offerCaption({
  merchant,
  availability,
  ends_on,
}: Pick<OfferRecord, 'merchant' | 'ends_on'> & { availability: string }): string {
  const [, month = 1, day = 1] = (ends_on ?? '').split('-').map(Number);
  const until = ends_on ? `Until ${day} ${MONTHS[month - 1]}` : null;
  return [merchant, AVAILABILITY[availability], until].filter(Boolean).join(' · ');
}

/** What a press on an offer's card does: its details come before its link. */
export function offerAction({
  details,
  link_url,
}: Pick<OfferRecord, 'details' | 'link_url'>): 'details' | 'link' | null {
  if (details?.length) return 'details';
  return link_url ? 'link' : null;
}
