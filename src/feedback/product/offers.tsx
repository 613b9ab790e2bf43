/*
 * Draws an offer twice over: as a card in the list and as a sheet with its full text. The rules
 * for captions and presses come from offer-rules, so both views agree on them. A card either hands
 * the press to its parent, which opens the sheet, or goes straight to the link; the sheet's button
 * takes that same way out.
 */
import { Image, View, type ViewStyle } from 'react-native';
import { openPage } from '@/platform/open-link';
import { Button, colors, pressedOpacity, radius, Sheet, space, Text } from '@/ui';
import { FadeIn } from '@/ui/base/fade-in';
import { Press } from '@/ui/controls/press';
import { HoviIcon } from '@/ui/icons/hovi-icon';
import { showToast } from '@/ui/toasts';
import { offerAction, offerCaption } from './offer-rules';
import type { OfferRecord } from './product-data';

type OfferCardProps = { offer: OfferRecord; delay: number; onPress: () => void };

/** An offer in the list; one that leads nowhere can't be pressed. */
export function OfferCard({ offer, delay, onPress }: OfferCardProps) {
  // Details win over a link. An offer with both opens the sheet, whose footer then offers the
  // link; one with neither gives null and becomes a plain view.
  const action = offerAction(offer);
  // Built once, so the pressable and the plain card can't drift apart.
  const content = (
    <>
      <OfferImage offer={offer} />
      <View style={{ padding: space[4], gap: space[1] }}>
        <Text variant="title3">{offer.title}</Text>
        {offer.blurb && <Text color={colors.textMuted}>{offer.blurb}</Text>}
        <Text variant="caption" color={colors.textFaint}>
          {offerCaption(offer)}
        </Text>
      </View>
    </>
  );
  return (
    <FadeIn delay={delay}>
      {action ? (
        <Press
          label={offer.title}
          readsContent
          onPress={action === 'details' ? onPress : () => openOffer(offer)}
          style={card}
          pressedStyle={{ opacity: pressedOpacity }}
        >
          {content}
        </Press>
      ) : (
        <View style={card}>{content}</View>
      )}
    </FadeIn>
  );
}

/** All that there is to say about an offer, and the way to it. */
export function OfferSheet({ offer, onClose }: { offer: OfferRecord | null; onClose: () => void }) {
  // The offer itself is the open state: null hides the sheet. The button depends on the link
  // alone, and an empty label falls back to "Open" just as a missing one does.
  return (
    <Sheet
      visible={offer !== null}
      onClose={onClose}
      size="medium"
      label={offer?.title}
      footer={
        offer?.link_url && <Button title={offer.cta_label || 'Open'} onPress={() => openOffer(offer)} />
      }
    >
      {offer && (
        <View style={{ gap: space[3] }}>
          <OfferImage offer={offer} rounded />
          <Text variant="title2" accessibilityRole="header">
            {offer.title}
          </Text>
          <Text variant="caption" color={colors.textFaint}>
            {offerCaption(offer)}
          </Text>
          {offer.details?.map((paragraph) => (
            <Text key={paragraph} color={colors.textMuted}>
              {paragraph}
            </Text>
          ))}
        </View>
      )}
    </Sheet>
  );
}

function OfferImage({ offer, rounded = false }: { offer: OfferRecord; rounded?: boolean }) {
  // In a card the corners stay square, because the card clips its content to its own radius. The
  // sheet doesn't clip for it, so there the image rounds itself. The fixed 16:9 shape holds the
  // space before the picture has loaded.
  const frame = { width: '100%', aspectRatio: 16 / 9, borderRadius: rounded ? radius.md : 0 } as const;
  if (offer.image_url) {
    return (
      <Image
        source={{ uri: offer.image_url }}
        alt=""
        resizeMode="cover"
        style={[frame, { backgroundColor: colors.sunk }]}
      />
    );
  }
  // Without a picture, an icon fills the same frame, so cards keep an equal image height.
  return (
    <View
      style={[frame, { alignItems: 'center', justifyContent: 'center', backgroundColor: colors.accentWash }]}
    >
      <HoviIcon name="offers-discounts" size={40} color={colors.accentInk} active />
    </View>
  );
}

function openOffer({ link_url }: OfferRecord): void {
  // Called straight from the press: a browser opens a tab at no other time.
  if (link_url) openPage(link_url).catch(() => showToast('Couldn’t open the link'));
}

/**
 * The clipping is what cuts the image to the rounded top corners.
 */
const card: ViewStyle = {
  marginBottom: space[4],
  overflow: 'hidden',
  borderWidth: 1,
  borderColor: colors.border,
  borderRadius: radius.md,
  backgroundColor: colors.card,
};
