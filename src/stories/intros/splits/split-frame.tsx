/*
 * Draws the opening page of the bill-splitting story: a tilted receipt, then chips that say who
 * owes the user. SplitFrame supplies the words, the buttons and the spoken description, while
 * Scene keeps the time and tells each piece when to show. Receipt, chips and description all read
 * the demo split, so a change to that bill reaches both the drawing and the speech. A new
 * scene.run remounts Scene, which starts the timing again from the beginning.
 */
import { useId, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { Defs, RadialGradient, Rect, Stop } from 'react-native-svg';
import { ReceiptEdge } from '@/expense-detail';
import {
  Appear,
  Cta,
  castShadow,
  GOLD_INK,
  INK,
  MARIGOLD,
  MoneyFigure,
  MUTED,
  money,
  NAVY,
  T,
  useBeats,
} from '@/first-run/story-kit';
import { toCents } from '@/money/money';
import { colors, DashedRule } from '@/ui';
import { BrandGlyph } from '@/ui/icons/brand-mark';
import { ButtonColumn, QuietButton } from '../../page/buttons';
import { CornerTile, OpeningPage } from '../../page/opening-page';
import { owedToYou, personName, SPLIT_TOTAL_CENTS, splitReceipt } from '../../split-demo';
import { AmountChip } from '../amount-chip';
import type { SceneProps } from '../intro-pager';

/**
 * The times at which the scene moves on. BEAT holds one-based positions in this list: the receipt
 * comes at 150, the first chip at 800 and the second at 1250. Adding or removing a time means
 * renumbering BEAT.
 */
const BEATS = [150, 800, 1250];
const BEAT = { receipt: 1, chip1: 2, chip2: 3 };
/**
 * Shared by both receipt edges and the box around them. The paper between has no width of its own
 * and stretches to the box, so one number keeps all three flush.
 */
const RECEIPT_WIDTH = 220;

const owesYou = (who: string) => `${personName(who)} owes you`;

/** The first page: a dinner that the user paid, and what it leaves the others owing. */
export function SplitFrame({
  scene,
  onNext,
  onSkip,
}: SceneProps & { onNext: () => void; onSkip: () => void }) {
  // The function itself goes to useState, so the sentence is built on the first render only and is
  // kept through replays, which remount Scene but not this component.
  const [picture] = useState(spokenPicture);
  return (
    <OpeningPage
      picture={picture}
      ground={NAVY}
      eyebrow="SPLIT A BILL"
      eyebrowColor={GOLD_INK}
      title="You paid. Hovi keeps the tab."
      body="Log a bill with friends and everyone sees what they owe you."
      footer={
        <ButtonColumn>
          <Cta label="See how it works" onPress={onNext} />
          <QuietButton title="Skip, split a bill now" onPress={onSkip} />
        </ButtonColumn>
      }
    >
      {(scale) => (
        <>
          <Glow />
          <CornerTile scale={scale} top={40} color={MARIGOLD}>
            <BrandGlyph size={26} color={INK} />
          </CornerTile>
          <Scene key={scene.run} paused={scene.paused} />
        </>
      )}
    </OpeningPage>
  );
}

/**
 * Follows the receipt from top to bottom, then adds the debts. The total comes from
 * SPLIT_TOTAL_CENTS, while Receipt draws the demo's own amount, so the two must agree for speech
 * and picture to match. Every debt is spoken, though Scene draws no more than two.
 */
function spokenPicture(): string {
  const { heading, title, subtitle, lines } = splitReceipt();
  const shares = lines.map(({ name, amount }) => `${name} ${money(toCents(amount))}`).join(', ');
  const owed = owedToYou().map(({ who, cents }) => `${owesYou(who)} ${money(cents)}.`);
  return `${heading}: ${title}, ${subtitle.toLowerCase()}, ${money(SPLIT_TOTAL_CENTS)}. ${shares}. ${owed.join(' ')}`;
}

function Scene({ paused }: { paused: boolean }) {
  const beat = useBeats(BEATS, paused);
  const [owed] = useState(owedToYou);
  // With fewer than two debts, the missing chip is left out.
  const [first, second] = owed;
  return (
    <>
      <Appear on={beat >= BEAT.receipt} rotate={-3} style={styles.receipt}>
        <Receipt />
      </Appear>
      {first && (
        <AmountChip
          who={first.who}
          text={owesYou(first.who)}
          cents={first.cents}
          on={beat >= BEAT.chip1}
          rotate={-2}
          place={{ left: 14, top: 340 }}
        />
      )}
      {second && (
        <AmountChip
          who={second.who}
          text={owesYou(second.who)}
          cents={second.cents}
          on={beat >= BEAT.chip2}
          rotate={2}
          place={{ right: 16, top: 398 }}
        />
      )}
    </>
  );
}

function Receipt() {
  const [{ heading, title, subtitle, amount, lines }] = useState(splitReceipt);
  return (
    <>
      <ReceiptEdge width={RECEIPT_WIDTH} top />
      <View style={styles.paper}>
        <View style={{ alignItems: 'center' }}>
          <T size={10} line={14} weight="600" track={1.2}>
            {heading.toUpperCase()}
          </T>
          <T size={15} line={20} weight="700" style={{ marginTop: 8 }}>
            {title}
          </T>
          <T size={11} line={15} color={MUTED}>
            {subtitle}
          </T>
          <View style={{ marginTop: 4 }}>
            <MoneyFigure cents={toCents(amount)} size={30} line={34} track={-1} faint="dot" />
          </View>
        </View>
        <DashedRule color={colors.borderStrong} thickness={1.5} />
        <View style={{ gap: 6 }}>
          {lines.map((line) => (
            <View key={line.id} style={styles.share}>
              <T size={13} line={18} color={MUTED}>
                {line.name}
              </T>
              <T size={13} line={18} weight="600">
                {money(toCents(line.amount))}
              </T>
            </View>
          ))}
        </View>
      </View>
      <ReceiptEdge width={RECEIPT_WIDTH} top={false} />
    </>
  );
}

/** A warm light in the upper right. */
function Glow() {
  // The id has to be unique among mounted gradients, or the fill could pick up another one's
  // colours. The centre and radius are in the drawing's own units, so the light stays put when the
  // page grows. It fades out at 0.55 of the radius, about 151 units from the centre.
  const light = `glow${useId()}`;
  return (
    <Svg width="100%" height="100%" style={StyleSheet.absoluteFill}>
      <Defs>
        <RadialGradient id={light} gradientUnits="userSpaceOnUse" cx={292.8} cy={84.6} r={274.5}>
          <Stop offset={0} stopColor={MARIGOLD} stopOpacity={0.22} />
          <Stop offset={0.55} stopColor={MARIGOLD} stopOpacity={0} />
        </RadialGradient>
      </Defs>
      <Rect width="100%" height="100%" fill={`url(#${light})`} />
    </Svg>
  );
}

const styles = StyleSheet.create({
  receipt: { position: 'absolute', left: 86, top: 58, width: RECEIPT_WIDTH, ...castShadow(0.34, 24, 16) },
  paper: {
    gap: 10,
    paddingTop: 4,
    paddingHorizontal: 18,
    paddingBottom: 8,
    backgroundColor: colors.card,
  },
  share: { flexDirection: 'row', justifyContent: 'space-between' },
});
