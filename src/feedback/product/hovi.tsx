/*
 * Draws the Hovi tab: a brand header above a sheet with offers, the roadmap and a link for
 * suggesting ideas. Both lists come from cached hooks, which may hold a stored copy before or
 * without a successful fetch, so the sections tell a missing list from an empty one. A pressed row
 * or card puts its record into state here, and that record both opens the matching bottom sheet
 * and fills it; closing sets it back to null.
 */
import { router } from 'expo-router';
import { useState } from 'react';
import { ScrollView, View } from 'react-native';
import { isFeatureOn } from '@/core/flags/house-features';
import { useSession } from '@/core/session/session-provider';
import { todayStr } from '@/money/dates';
import { onBandOf } from '@/shell/tabs/section-band';
import { SectionPage, SectionSheet } from '@/shell/tabs/section-page';
import { BrandMark, colors, control, EmptyState, iconSize, PAGE_PAD, SectionTitle, space, Text } from '@/ui';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';
import { AppRefreshControl, RetryBanner } from '@/ui/states';
import { isRunning } from './offer-rules';
import { OfferCard, OfferSheet } from './offers';
import type { OfferRecord, RoadmapItemRecord } from './product-data';
import { Roadmap, RoadmapSheet } from './roadmap';
import { useOffers, useRoadmap } from './use-cached-content';

const TOP_ZONE = 112;
/**
 * Cards enter one after another: the first at 0 ms, the second at 50, the third at 100.
 */
const ENTRANCE_STEP_MS = 50;

/** The app's own page: partners' offers, what is being built, and a way to say what should be. */
export function Hovi() {
  const { house } = useSession();
  const offersOn = isFeatureOn(house, 'offers');
  const roadmap = useRoadmap();
  // The hook is called even with the feature off, as hooks must be, and the flag keeps it from
  // fetching. Its stored copy may still load, which is why the section below checks the flag too.
  const offers = useOffers(offersOn);
  const [openItem, setOpenItem] = useState<RoadmapItemRecord | null>(null);
  const [openOffer, setOpenOffer] = useState<OfferRecord | null>(null);
  const band = onBandOf('hovi');
  // Both lists are pulled together, and the spinner stays until the slower one is through. With
  // offers off, their part ends without a fetch.
  const refresh = () => void Promise.all([roadmap.pullToRefresh(), offers.pullToRefresh()]);

  // The roadmap section disappears, title included, only when the list is known to be empty. While
  // it is null the title stays, above a retry banner if the fetch failed or else the skeleton that
  // Roadmap draws for null.
  return (
    <SectionPage routeName="hovi">
      <ScrollView
        contentContainerStyle={{ flexGrow: 1 }}
        refreshControl={
          <AppRefreshControl
            refreshing={roadmap.refreshing || offers.refreshing}
            onRefresh={refresh}
            tintColor={band.muted}
          />
        }
      >
        <View
          accessible
          accessibilityRole="header"
          accessibilityLabel="Hovi"
          style={{ height: TOP_ZONE, alignItems: 'center', justifyContent: 'center' }}
        >
          <BrandMark size={60} tint={band.text} />
        </View>
        <SectionSheet style={{ paddingHorizontal: PAGE_PAD }}>
          {offersOn && <Offers offers={offers} onOpen={setOpenOffer} />}
          {roadmap.data?.length !== 0 && (
            <>
              <SectionTitle>What we are building</SectionTitle>
              {roadmap.failed && !roadmap.data ? (
                <RetryBanner message="Couldn’t load the list." onRetry={roadmap.refresh} />
              ) : (
                <Roadmap items={roadmap.data} onOpen={setOpenItem} />
              )}
            </>
          )}
          <IdeaLink />
          <Text
            variant="caption"
            color={colors.textFaint}
            style={{ textAlign: 'center', marginVertical: space[6] }}
          >
            {'Hovi\nMade for shared houses.'}
          </Text>
        </SectionSheet>
      </ScrollView>
      <RoadmapSheet item={openItem} onClose={() => setOpenItem(null)} />
      <OfferSheet offer={openOffer} onClose={() => setOpenOffer(null)} />
    </SectionPage>
  );
}

type OffersProps = { offers: ReturnType<typeof useOffers>; onOpen: (offer: OfferRecord) => void };

function Offers({ offers, onOpen }: OffersProps) {
  const today = todayStr();
  // Ended offers are stored and cached too, so they are sorted out at render time. A cached copy
  // from yesterday therefore doesn't show an offer whose last day has passed.
  const running = (offers.data ?? []).filter((offer) => isRunning(offer, today));
  // Unknown means that a fetch failed and no earlier list exists. Only then does the banner
  // replace the empty state; a failure over a held list stays silent and the old offers remain.
  const unknown = offers.failed && !offers.data;
  return (
    <>
      <SectionTitle>{'Offers & discounts'}</SectionTitle>
      {unknown && <RetryBanner message="Couldn’t load the offers." onRetry={offers.refresh} />}
      {running.length === 0 && !unknown && <EmptyState ghost="tiles" badge="0" title="No offers just yet" />}
      {running.map((offer, position) => (
        <OfferCard
          key={offer.id}
          offer={offer}
          delay={position * ENTRANCE_STEP_MS}
          onPress={() => onOpen(offer)}
        />
      ))}
    </>
  );
}

/**
 * The kind in the address asks for a new chat of the idea kind. The label may wrap and shrink, so
 * the arrow keeps its place beside long text.
 */
function IdeaLink() {
  return (
    <Press
      label="Tell us what to build next"
      role="link"
      onPress={() => router.push('/chat/new?kind=idea')}
      style={{
        minHeight: control.target,
        flexDirection: 'row',
        alignItems: 'center',
        justifyContent: 'center',
        gap: space[2],
      }}
    >
      <Text variant="bodyMedium" color={colors.accentInk} style={{ flexShrink: 1, textAlign: 'center' }}>
        Tell us what to build next
      </Text>
      <Icon name="arrow-forward" size={iconSize.sm} color={colors.accentInk} />
    </Press>
  );
}
