import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import {
  PEOPLE,
  periodTransfers,
  personName,
  RECEIPT_SHOP,
  receiptTotal,
  WELCOME_OWED_CENTS,
} from '@/first-run/demo';
import {
  Appear,
  Check,
  castShadow,
  Face,
  INK,
  MARIGOLD,
  MoneyFigure,
  MUTED,
  money,
  NAVY,
  Scaled,
  T,
  useBeats,
  useCount,
  WHITE,
} from '@/first-run/story-kit';
import { BrandGlyph } from '@/ui/icons/brand-mark';
import { INSET, STAGE } from './welcome-layout';

const BEATS = [150, 350, 550, 750, 1050];
const BEAT = { tile: 1, receipt: 2, owed: 3, settled: 4, ticked: 5 };
const OWED_GREEN = '#17845E';

type DemoCardsProps = { scale: number; playing: boolean };

/** Four cards that tell the product in a second: a receipt, a debt and a period that is settled. */
export function DemoCards({ scale, playing }: DemoCardsProps) {
  const { top } = useSafeAreaInsets();
  const [total] = useState(receiptTotal);
  const [transfers] = useState(() => periodTransfers().length);
  const beat = useBeats(BEATS, !playing);
  const counted = useCount(total, 0, beat >= BEAT.receipt);
  const owed = useCount(WELCOME_OWED_CENTS, 0, beat >= BEAT.owed);
  const tileTop = Math.max(48, (top + 8 - INSET) / scale);

  return (
    <View
      accessible
      role="img"
      aria-label={`${RECEIPT_SHOP}, ${money(total)}, split ${PEOPLE.length} ways. ${personName('tavi')} owes you ${money(WELCOME_OWED_CENTS)}. Settled in ${transfers} transfers.`}
    >
      <View aria-hidden>
        <Scaled w={STAGE.width} h={STAGE.height} scale={scale}>
          <Appear on={beat >= BEAT.tile} style={[styles.tile, { top: tileTop }]}>
            <BrandGlyph size={28} color={MARIGOLD} />
          </Appear>

          <Appear on={beat >= BEAT.receipt} rotate={3} style={styles.receipt}>
            <T size={11} line={14} weight="600" track={0.6} color={MUTED}>
              {RECEIPT_SHOP.toUpperCase()}
            </T>
            <View style={{ marginTop: 4 }}>
              <MoneyFigure cents={counted} size={22} line={26} track={-0.4} />
            </View>
            <View style={styles.split}>
              <View style={{ flexDirection: 'row' }}>
                {PEOPLE.map(({ key }, place) => (
                  <Face key={key} who={key} size={22} ring={WHITE} style={place > 0 && { marginLeft: -8 }} />
                ))}
              </View>
              <T size={12} line={16} color={MUTED}>
                Split {PEOPLE.length} ways
              </T>
            </View>
          </Appear>

          <Appear on={beat >= BEAT.owed} rotate={-2} style={styles.owed}>
            <Face who="tavi" size={38} />
            <View>
              <T size={12} line={16} color={MUTED}>
                {personName('tavi')} owes you
              </T>
              <T size={15} line={20} weight="700" color={OWED_GREEN}>
                {money(owed)}
              </T>
            </View>
          </Appear>

          <Appear on={beat >= BEAT.settled} style={styles.settled}>
            <View style={styles.disc}>
              <Check on={beat >= BEAT.ticked} size={14} color={INK} />
            </View>
            <T size={13} line={18} weight="600" color={WHITE}>
              Settled in {transfers} transfers
            </T>
          </Appear>
        </Scaled>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  tile: {
    position: 'absolute',
    left: 18,
    width: 44,
    height: 44,
    borderRadius: 12,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: NAVY,
    ...castShadow(0.18, 12, 8),
  },
  receipt: {
    position: 'absolute',
    right: 16,
    top: 116,
    minWidth: 156,
    padding: 14,
    borderRadius: 18,
    backgroundColor: WHITE,
    ...castShadow(0.14, 12, 8),
  },
  split: { flexDirection: 'row', alignItems: 'center', gap: 8, marginTop: 8 },
  owed: {
    position: 'absolute',
    left: 14,
    top: 306,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    padding: 6,
    paddingRight: 16,
    borderRadius: 999,
    backgroundColor: WHITE,
    ...castShadow(0.16, 12, 8),
  },
  settled: {
    position: 'absolute',
    right: 18,
    top: 400,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    padding: 10,
    paddingRight: 16,
    borderRadius: 999,
    backgroundColor: INK,
    ...castShadow(0.22, 12, 8),
  },
  disc: {
    width: 22,
    height: 22,
    borderRadius: 11,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: MARIGOLD,
  },
});
