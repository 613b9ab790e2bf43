import { supabase } from '@/core/backend/client';
import { type IconName, isIconName } from '@/ui/icons/icon';

const ROADMAP_STATUSES = ['shipped', 'building', 'planned'] as const;
export type RoadmapStatus = (typeof ROADMAP_STATUSES)[number];

/** Something that the maker has built or will build. */
export type RoadmapItemRecord = {
  id: string;
  title: string;
  icon: IconName;
  status: RoadmapStatus;
  note: string | null;
  /** Paragraphs. */
  about: string[];
};

/** A partner's discount. */
export type OfferRecord = {
  id: string;
  title: string;
  blurb: string | null;
  merchant: string;
  image_url: string | null;
  link_url: string | null;
  availability: string;
  /** Its last day; null for no end. */
  ends_on: string | null;
  /** Paragraphs. */
  details: string[] | null;
  cta_label: string | null;
};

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
