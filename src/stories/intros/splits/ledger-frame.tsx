/*
 * Plays the scene of the friends ledger after the dinner: a coloured head with the net amount, and
 * below it a sheet with two buttons and the friends who owe. Beats first switch the amount from
 * zero to its value and then bring in the friends one after another. It is built from the app's
 * ordinary interface components, fed with demo data; the buttons have no handlers, as they are
 * part of the picture.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Appear, useBeats } from '@/first-run/story-kit';
import { personInitials } from '@/friends';
import { onBandOf } from '@/shell/tabs/section-band';
import { Button, colors, Hero, ListRow, Money, radius, SectionTitle, space, TAB_HERO } from '@/ui';
import { Panel } from '../../page/panel';
import { faceUrl } from '../../page/sample-face';
import { handleOf, ledgerHero, owedToYou, personName } from '../../split-demo';

const BEATS = [200, 1100, 1350];
/**
 * Row n waits for beat 2 + n, counted from 0, so the three entries of BEATS cover the amount and
 * two friends. A third friend would wait for beat 4 and needs a fourth entry.
 */
const BEAT = { count: 1, row1: 2 };
/**
 * Shared by the head and the coloured band behind it, so the two change height together.
 */
const HEAD = 196;

/** The ledger with friends as the dinner leaves it. */
export function LedgerFrame({ paused }: { paused: boolean }) {
  const beat = useBeats(BEATS, paused);
  // The function itself is passed, not its result, so React calls it for the first render and
  // keeps that value through the later beats.
  const [{ netCents, label, chip }] = useState(ledgerHero);
  const [owed] = useState(owedToYou);
  // Text colours for the same section whose colour fills the band; change both if the scene is to
  // show another section.
  const onBand = onBandOf('friends');

  // The band is absolutely placed and comes first, so the head and the sheet are painted over it.
  // The number beside the Friends title is the full count from the start, even before the rows
  // have appeared.
  return (
    <Panel ground={colors.sunk}>
      <View style={styles.band} />
      <View style={styles.head}>
        <Hero
          label={label}
          cents={beat >= BEAT.count ? netCents : 0}
          variant="title1"
          block={TAB_HERO}
          chip={chip}
          color={onBand.text}
          labelColor={onBand.muted}
        />
      </View>
      <View style={styles.sheet}>
        <View style={styles.buttons}>
          <Button title="Split a bill" icon="receipt-outline" small style={styles.button} />
          <Button
            title="Log an IOU"
            icon="swap-horizontal-outline"
            variant="secondary"
            small
            style={styles.button}
          />
        </View>
        <View style={{ marginTop: -space[4] }}>
          <SectionTitle detail={String(owed.length)}>Friends</SectionTitle>
        </View>
        {owed.map(({ who, cents }, index) => (
          <Appear key={who} on={beat >= BEAT.row1 + index}>
            <ListRow
              bare
              singleLine
              chevron={false}
              first={index === 0}
              avatar={{
                name: personName(who),
                imageUrl: faceUrl(who),
                initials: personInitials(personName(who)),
                outline: true,
              }}
              title={personName(who)}
              caption={handleOf(who)}
              value={<Money cents={cents} color={colors.positive} />}
            />
          </Appear>
        ))}
      </View>
    </Panel>
  );
}

/**
 * The head takes HEAD in the normal flow, so the sheet begins right there, while the band runs on
 * by radius.lg. Without that extra the panel's own ground would show in the cut-off corners. Navy
 * stands in if the section has no band colour.
 */
const styles = StyleSheet.create({
  // Reaches under the sheet's rounded corners.
  band: {
    position: 'absolute',
    left: 0,
    right: 0,
    height: HEAD + radius.lg,
    backgroundColor: colors.sectionBand.friends ?? colors.navy,
  },
  head: { height: HEAD, justifyContent: 'center', paddingHorizontal: space[4] },
  sheet: {
    flex: 1,
    paddingTop: space[4],
    paddingHorizontal: space[4],
    borderTopLeftRadius: radius.lg,
    borderTopRightRadius: radius.lg,
    backgroundColor: colors.sunk,
  },
  buttons: { flexDirection: 'row', gap: space[3] },
  button: { flex: 1, paddingHorizontal: space[2] },
});
