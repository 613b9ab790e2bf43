/*
 * Walks the user through what shared trips do, one page at a time, inside an IntroPager that hands
 * over the page number, the scene and the next and back callbacks. TripsFrame draws the opening
 * page, and StoryPage wraps an animated frame on the pages after it. Leaving runs through onClose,
 * bare for a plain close or with a destination from the start and join buttons.
 */
import { Cta } from '@/first-run/story-kit';
import { ButtonColumn, IconCta, QuietButton } from '../../page/buttons';
import { StoryPage } from '../../page/story-page';
import { IntroPager } from '../intro-pager';
import { EveryoneFrame } from './everyone-frame';
import { PICTURES } from './pictures';
import { SettleTripFrame } from './settle-trip-frame';
import { TripsFrame } from './trips-frame';
import { WhoWentFrame } from './who-went-frame';

type TripsIntroProps = { onClose: (destination?: 'new-trip' | 'join-trip') => void };

/** What trips with friends are. */
export function TripsIntro({ onClose }: TripsIntroProps) {
  // Wrapped so that an argument a button or the pager passes along, such as a press event, can't
  // reach onClose as its destination.
  const close = () => onClose();
  const joinTrip = () => onClose('join-trip');
  return (
    <IntroPager
      onClose={close}
      renderPage={(page, { scene, next, back }) => {
        // run is the React key of the story frames below: a new value remounts the frame, so its
        // beats start over. Without the key a replay would keep the old state.
        const { run, paused } = scene;
        switch (page) {
          case 0:
            return <TripsFrame scene={scene} onNext={next} onCode={joinTrip} />;
          case 1:
            return (
              <StoryPage
                title="Everyone adds. Everyone sees it."
                body="Whoever pays logs it, and it's on every phone on the trip straight away."
                picture={PICTURES.everyone}
                onBack={back}
                onSkip={close}
                footer={<Cta label="Nice. But what if someone didn't drink?" onPress={next} />}
              >
                <EveryoneFrame key={run} paused={paused} />
              </StoryPage>
            );
          case 2:
            return (
              <StoryPage
                title="Only who went pays."
                body="Untick anyone who sat it out. The rest split it evenly."
                picture={PICTURES.whoWent}
                onBack={back}
                onSkip={close}
                footer={<Cta label="Okay. How do we settle?" onPress={next} />}
              >
                <WhoWentFrame key={run} paused={paused} />
              </StoryPage>
            );
          // Takes page 3 and any later number, so the switch always returns an element. No onSkip
          // is passed, so StoryFrame draws no Skip button here.
          default:
            return (
              <StoryPage
                title="End the trip. Settle once."
                body="When you're home, end the trip. Hovi works out the fewest payments."
                picture={PICTURES.settle}
                onBack={back}
                footer={
                  <ButtonColumn>
                    <IconCta
                      title="Start a trip"
                      icon="airplane-outline"
                      onPress={() => onClose('new-trip')}
                    />
                    <QuietButton title="Join with a code" onPress={joinTrip} />
                  </ButtonColumn>
                }
              >
                <SettleTripFrame key={run} paused={paused} />
              </StoryPage>
            );
        }
      }}
    />
  );
}
