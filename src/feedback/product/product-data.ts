import { supabase } from '@/core/backend/client';
import type { Row } from '@/database';
import { type IconName, isIconName } from '@/ui/icons/icon';

const ROADMAP_STATUSES = ['shipped', 'building', 'planned'] as const;
export type RoadmapStatus = (typeof ROADMAP_STATUSES)[number];

/** Something that the maker has built or will build. */
export type RoadmapItemRecord = Pick<Row<'roadmap_items'>, 'id' | 'title' | 'status' | 'note'> & {
  icon: IconName;
  /** Paragraphs. */
  about: string[];
};

/** A partner's discount. */
export type OfferRecord = Pick<
  Row<'offers'>,
  | 'id'
  | 'title'
  | 'blurb'
  | 'merchant'
  | 'image_url'
  | 'link_url'
  | 'availability'
  // Its last day; null for no end.
  | 'ends_on'
  // Paragraphs.
  | 'details'
  | 'cta_label'
>;

/** What is done first, then what is under way, then what is planned. */
export async function fetchRoadmap(): Promise<RoadmapItemRecord[]> {
  const { data } = await supabase
    .from('roadmap_items')
    .select('id, title, icon, status, note, about, sort')
    .order('sort')
    .throwOnError();
  return ROADMAP_STATUSES.flatMap((status) =>
    data
      .filter((row) => row.status === status)
      .map(({ id, title, icon, note, about }) => ({
        id,
        title,
        icon: isIconName(icon) ? icon : 'sparkles-outline',
        status,
        note,
        about: about ?? [],
      })),
  );
}

/** All that are stored, ended ones too. */
export async function fetchOffers(): Promise<OfferRecord[]> {
  const { data } = await supabase
    .from('offers')
    .select('id, title, blurb, merchant, image_url, link_url, availability, ends_on, details, cta_label')
    .order('sort')
    .order('created_at', { ascending: false })
    .throwOnError();
  return data;
}
