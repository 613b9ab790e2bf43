/*
 * Shows a trip's invitation to somebody without a session and leads from it to signing in. Two
 * pages lie in a pager: the invitation, live or dead, and the sign-in step, which gets a live
 * ticket again as a card. The buttons of the first page go through `toSignIn`, which notes how the
 * person came and tells the pager to move; the pager reports back through `onIndexChange`, and
 * there the index is set. A dead invitation keeps the log-in button, but has the way to the
 * ordinary welcome in place of joining.
 */
import { StatusBar } from 'expo-status-bar';
import { useRef, useState } from 'react';
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSharedValue } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { setJoinIntent } from '@/core/invitations/first-run';
import { clearPendingInvite } from '@/core/invitations/parked-codes';
import { useSession } from '@/core/session/session-provider';
import { useFlow, usePushAskHold } from '@/first-run/flow';
import { OnboardingPager, type PagerHandle } from '@/first-run/pager';
import { Enter, MyPhoto } from '@/first-run/setup-chrome';
import { SignInStep } from '@/first-run/sign-in';
import { Cta, castShadow, MARIGOLD, MUTED, NAVY, T, WHITE } from '@/first-run/story-kit';
import { hapticSelect, hapticSuccess } from '@/platform/haptics';
import { Press } from '@/ui/controls/press';
import { BrandGlyph } from '@/ui/icons/brand-mark';
import { JoiningCard, TicketCard } from './cards';
import { TRIP_INK } from './looks';
import { TripHero, TripPhotoFill } from './photo';
import type { TripTicket } from './ticket';
import { inviteEyebrow, inviteHeading } from './ticket-words';

/** "dead": the invitation no longer works, and the message says why. */
type TripInviteState = { kind: 'trip'; ticket: TripTicket } | { kind: 'dead'; message: string };

/**
 * The pages of the pager by number. `renderPage` takes whatever is not `INVITATION` for the
 * sign-in step, so a third page needs a branch of its own as well as a higher `count`.
 */
const INVITATION = 0;
const SIGN_IN = 1;
const WORDS = {
  title: 'First, your account.',
  body: 'Create an account with Hovi to join the trip ledger with your friends.',
};

type TripInviteFlowProps = {
  state: TripInviteState;
  /** Leaves the invitation for the ordinary welcome. */
  onSeeHovi: () => void;
};

/** What somebody without a session sees after a trip's invitation: the invitation, then signing in. */
export function TripInviteFlow({ state, onSeeHovi }: TripInviteFlowProps) {
  const { width } = useWindowDimensions();
  const { session } = useSession();
  const { effects } = useFlow();
  const [index, setIndex] = useState(INVITATION);
  const [returning, setReturning] = useState(false);
  const position = useSharedValue(INVITATION);
  // Empty until the pager has mounted, hence the optional calls of `go`.
  const pager = useRef<PagerHandle>(null);
  usePushAskHold();

  // Sets `returning` before it asks the pager to move, so that somebody who goes back and presses
  // the other button does not meet the sign-in step with their earlier choice. Storing the join
  // intent is not waited for; the page turns at once.
  function toSignIn(back: boolean): void {
    setReturning(back);
    void setJoinIntent(false);
    pager.current?.go(SIGN_IN);
  }

  return (
    <View style={{ flex: 1, backgroundColor: WHITE }}>
      <StatusBar style="light" />
      <OnboardingPager
        ref={pager}
        count={2}
        index={index}
        maxIndex={INVITATION}
        width={width}
        position={position}
        onIndexChange={(page) => {
          hapticSelect();
          setIndex(page);
          // Runs when the pager reports the page and not when a button is pressed, so coming back
          // to the page runs it again.
          if (page === SIGN_IN) void effects.markSignInReached();
        }}
        renderPage={(page, active) =>
          page === INVITATION ? (
            <InviteFrame
              state={state}
              onJoin={() => {
                hapticSuccess();
                toSignIn(false);
              }}
              onLogIn={() => {
                hapticSelect();
                toSignIn(true);
              }}
              onSeeHovi={() => {
                hapticSelect();
                // The welcome opens without waiting for this, and a failure is swallowed so that
                // it cannot hold anybody here.
                clearPendingInvite().catch(() => {});
                onSeeHovi();
              }}
            />
          ) : (
            <SignInStep
              active={active}
              returning={returning}
              settingUp={session !== null}
              onBack={() => pager.current?.go(INVITATION)}
              backdrop={<TripPhotoFill />}
              card={state.kind === 'trip' ? <JoiningCard ticket={state.ticket} /> : undefined}
              words={WORDS}
            />
          )
        }
      />
    </View>
  );
}

/** What stands below the photo: the words with their margin, a gap, the buttons. */
const BELOW_HERO = 14 + 106 + 16 + 170 + 28;
/** On a lower photo the ticket, which stands 86 above its edge, would lie over the badge. */
const BADGE_AND_TICKET = 44 + 8 + 162 + 86;

type InviteFrameProps = {
  state: TripInviteState;
  /**
   * Offered with a live ticket. A dead invitation has `onSeeHovi` in the same place, while
   * `onLogIn` stands under both.
   */
  onJoin: () => void;
  onLogIn: () => void;
  onSeeHovi: () => void;
};

function InviteFrame({ state, onJoin, onLogIn, onSeeHovi }: InviteFrameProps) {
  const { height } = useWindowDimensions();
  const { top, bottom } = useSafeAreaInsets();
  // Without a bottom inset there are still 20 to spare, to which the margin of the buttons adds
  // 14: an inset of 34 gives 48 in all, none gives 34.
  const foot = Math.max(bottom, 20);
  // The photo takes what the words and buttons leave, but stays between 300 and 482. `BELOW_HERO`
  // comes to 334, so a window 844 high with a foot of 34 gives 476, and one 667 high with a foot
  // of 20 gives 313. Where even 300 is too much, the page scrolls.
  const heroHeight = Math.min(482, Math.max(300, Math.round(height - foot - BELOW_HERO)));
  const ticket = state.kind === 'trip' ? state.ticket : null;
  // `BADGE_AND_TICKET` comes to 300. With a top inset of up to 52 the badge sits at 60 and so
  // needs a photo of at least 360: at 476 it is drawn, at 313 it is left out. A dead invitation
  // has no ticket to run into and keeps the badge at any height.
  const badgeTop = Math.max(60, top + 8);
  return (
    <ScrollView
      alwaysBounceVertical={false}
      showsVerticalScrollIndicator={false}
      contentContainerStyle={{ flexGrow: 1, backgroundColor: WHITE }}
    >
      <TripHero height={heroHeight}>
        {(!ticket || heroHeight >= badgeTop + BADGE_AND_TICKET) && (
          <View
            aria-hidden
            importantForAccessibility="no-hide-descendants"
            style={[styles.badge, castShadow(0.22, 12, 8), { top: badgeTop }]}
          >
            <BrandGlyph size={28} color={MARIGOLD} />
          </View>
        )}
        {ticket && (
          <Enter delay={150} rise={0} style={styles.ticket}>
            <TicketCard ticket={ticket} />
          </Enter>
        )}
      </TripHero>
      <View style={{ marginTop: 28, marginHorizontal: 24 }}>
        {state.kind === 'trip' ? (
          <InviteWords ticket={state.ticket} />
        ) : (
          <T
            size={30}
            line={34}
            weight="700"
            track={-1.2}
            grows
            accessibilityRole="header"
            aria-live="polite"
          >
            {state.message}
          </T>
        )}
      </View>
      <View style={{ flex: 1, minHeight: 16 }} />
      <View style={{ gap: 6, marginHorizontal: 20, marginBottom: foot + 14 }}>
        {ticket ? (
          <Cta label="Join the trip" onPress={onJoin} />
        ) : (
          <Cta label="See what Hovi is" onPress={onSeeHovi} />
        )}
        <Press
          label="Already on Hovi? Log in"
          onPress={onLogIn}
          style={styles.logIn}
          pressedStyle={{ opacity: 0.5 }}
        >
          <T size={15} line={20} weight="500" color={MUTED} grows>
            Already on Hovi? Log in
          </T>
        </Press>
      </View>
    </ScrollView>
  );
}

function InviteWords({ ticket }: { ticket: TripTicket }) {
  // Relies on the organiser standing first in `people`. Without an organiser's name the list
  // counts as empty, so no face is shown even if there are people; a name with nobody in `people`
  // gives no face either.
  const [organiser] = ticket.organiser ? ticket.people : [];
  return (
    <>
      <View style={{ flexDirection: 'row', alignItems: 'center', gap: 8 }}>
        {organiser && <MyPhoto id={organiser.id} name={organiser.name} uri={organiser.avatarUrl} size={20} />}
        <T size={11} line={14} weight="600" track={0.6} color={TRIP_INK} grows style={{ flexShrink: 1 }}>
          {inviteEyebrow(ticket)}
        </T>
      </View>
      <T
        size={34}
        line={38}
        weight="700"
        track={-1.4}
        grows
        accessibilityRole="header"
        style={{ marginTop: 10 }}
      >
        {inviteHeading(ticket.name)}
      </T>
      <T size={15} line={22} color={MUTED} grows style={{ marginTop: 12 }}>
        Everyone logs what they pay. Hovi keeps count, so nobody chases anyone after.
      </T>
    </>
  );
}

/**
 * The badge's height of 44 and the ticket's 86 from the bottom are also parts of
 * `BADGE_AND_TICKET`. Changed here alone, they would let the two overlap or drop the badge too
 * early.
 */
const styles = StyleSheet.create({
  badge: {
    position: 'absolute',
    left: 30,
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 12,
    backgroundColor: NAVY,
  },
  ticket: { position: 'absolute', left: 32, right: 32, bottom: 86 },
  logIn: { minHeight: 44, alignItems: 'center', justifyContent: 'center' },
});
