/*
 * Shows the hero figure in its variants: one live at the top of the page, then a column of fixed
 * ones in the form used at the head of a tab. The live one keeps its amount in state so that a
 * press changes the figure in place. Band supplies the light or dark ground that the fixed heroes
 * and their skeletons are drawn on.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { Button, colors, Hero, radius, Screen, SkeletonHeroBlock, space, TAB_HERO } from '@/ui';
import { palette } from '../base/palette';
import { Specimen } from './specimen';

export function HeroesSection() {
  // Whole cents, so 128640 is 1,286.40. Each press multiplies by three: 385920, then 1157760,
  // which also makes the figure grow wider by a digit now and then.
  const [cents, setCents] = useState(128640);
  // Each skeleton uses the same kind of band as the loaded heroes, so their sizes can be compared.
  // On dark bands the colours have to be passed in, both to the hero and to the skeleton.
  return (
    <Screen topInset>
      <Hero
        label="You pay Priya"
        cents={cents}
        delta={{ text: 'Half of it is the electricity bill', tone: 'negative' }}
        action={
          <Button title="Another amount" small variant="secondary" onPress={() => setCents(cents * 3)} />
        }
      />
      <Specimen title="At the head of a tab">
        <Band>
          <Hero
            label="Spent this period"
            dollars={2481.9}
            variant="title1"
            block={TAB_HERO}
            chip="July · 42 expenses"
          />
        </Band>
        <Band>
          <Hero label="You are owed" cents={9999999999} variant="display" signed block={TAB_HERO} />
        </Band>
        <Band>
          <Hero label="Nothing between you and your friends" figureless block={TAB_HERO} chip="All even" />
        </Band>
        <Band>
          <SkeletonHeroBlock />
        </Band>
        <Band dark>
          <Hero
            label="Spent this period"
            labelColor={colors.onInkMuted}
            color={colors.onInk}
            dollars={86.4}
            variant="title1"
            block={TAB_HERO}
            chip="Today · 1 expense"
          />
        </Band>
        <Band dark>
          <SkeletonHeroBlock onColor={colors.onInk} />
        </Band>
      </Specimen>
    </Screen>
  );
}

/**
 * Light unless dark is passed, and it changes nothing but the background: children don't inherit a
 * text colour from it.
 */
function Band({ dark = false, children }: { dark?: boolean; children: React.ReactNode }) {
  return (
    <View
      style={{
        padding: space[5],
        borderRadius: radius.md,
        backgroundColor: dark ? palette.pine : colors.card,
      }}
    >
      {children}
    </View>
  );
}
