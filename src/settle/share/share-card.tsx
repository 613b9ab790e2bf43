/*
 * Lays out a settle-up as a picture of fixed width: heading, who gets money back, and a map of the
 * payments where one can be drawn. The words and the choice of payments come from the share model,
 * so the picture agrees with the copied text. The parent holds the ref for the capture and learns
 * the height through onLayout.
 */
import type { Ref } from 'react';
import { Image, type LayoutChangeEvent, View } from 'react-native';
import { BrandMark, colors, Row, space, Text, TightText } from '@/ui';
import { canDrawMap, mapTransfers } from '../map/map-order';
import { MoneyMap } from '../map/money-map';
import { ReceiverCards } from '../map/receiver-cards';
import { SettleCard } from '../period/cards';
import {
  isPaidUp,
  type SettleShareModel,
  shareKicker,
  sharePayments,
  shareSubline,
  shareTitle,
} from './share-model';

/**
 * Fixed, so the picture doesn't depend on the screen. The map gets this less four times space[4]:
 * the padding on both sides of the picture and of the card around the map.
 */
export const SHARE_CARD_WIDTH = 390;

type ShareCardProps = {
  model: SettleShareModel;
  onLayout: (event: LayoutChangeEvent) => void;
  ref: Ref<View>;
};

/** The picture of a settle-up that goes to others. */
export function ShareCard({ model, onLayout, ref }: ShareCardProps) {
  const { who } = model;
  // Payments still due come first, then those made, then those put off; with none at all, both the
  // receivers and their heading are left out.
  const transfers = mapTransfers(sharePayments(model));
  // Shared by the receiver cards and the map, so both show the same payments, names and currency.
  const drawing = { transfers, people: { ...who, label: who.name }, currency: who.currency };
  return (
    <View
      ref={ref}
      // A view that only lays out its children would be flattened away, and could not be captured.
      collapsable={false}
      onLayout={onLayout}
      style={{
        width: SHARE_CARD_WIDTH,
        paddingTop: space[6],
        paddingHorizontal: space[4],
        paddingBottom: space[5],
        backgroundColor: colors.bg,
      }}
    >
      <TightText>
        <Row style={{ gap: space[2] }}>
          <Image
            source={require('../../../assets/icon.png')}
            style={{ width: 34, height: 34, borderRadius: 9 }}
          />
          <Text variant="micro" color={colors.textMuted}>
            {shareKicker(model)}
          </Text>
        </Row>
        <Text variant="title1" style={{ marginTop: space[4] }}>
          {shareTitle(model)}
        </Text>
        <Text variant="caption" color={colors.textMuted} tabular>
          {shareSubline(model)}
        </Text>
        {transfers.length > 0 && (
          <>
            <Text
              variant="micro"
              color={colors.textMuted}
              style={{ marginTop: space[5], marginBottom: space[2] }}
            >
              {isPaidUp(model) ? 'Who got money back' : 'Who gets money back'}
            </Text>
            <ReceiverCards {...drawing} />
          </>
        )}
        {canDrawMap(transfers) && (
          <SettleCard style={{ marginTop: space[4], paddingVertical: space[2], paddingHorizontal: space[4] }}>
            <MoneyMap {...drawing} width={SHARE_CARD_WIDTH - 4 * space[4]} />
          </SettleCard>
        )}
        <View style={{ alignItems: 'center', marginTop: space[5] }}>
          <BrandMark size={30} />
        </View>
      </TightText>
    </View>
  );
}
