/*
 * Runs the four-page story about splitting a bill and turns every way out of it into one onClose
 * call. IntroPager says which page to draw and supplies the scene and the steps forward and back;
 * the switch here matches each page number with its words, picture and frame. Leaving without a
 * destination means the user just closed the story, while 'new-split' asks the caller to open a
 * new bill.
 */
import { Cta } from '@/first-run/story-kit';
import { ButtonColumn, QuietButton } from '../../page/buttons';
import { StoryPage } from '../../page/story-page';
import { IntroPager } from '../intro-pager';
import { ItemsFrame } from './items-frame';
import { LedgerFrame } from './ledger-frame';
import { PICTURES } from './pictures';
import { SnapFrame } from './snap-frame';
import { SplitFrame } from './split-frame';

type SplitsIntroProps = { onClose: (destination?: 'new-split') => void };

/** How a bill is split with friends. */
export function SplitsIntro({ onClose }: SplitsIntroProps) {
  // Wrapped so that nothing a button or the pager passes to its handler, such as a press event,
  // can arrive as the destination.
  const close = () => onClose();
  const splitBill = () => onClose('new-split');
  return (
    <IntroPager
      onClose={close}
      renderPage={(page, { scene, next, back }) => {
        // The run serves as the key of each frame, so a new run mounts a fresh one and its
        // animation starts over.
        const { run, paused } = scene;
        switch (page) {
          case 0:
            return <SplitFrame scene={scene} onNext={next} onSkip={splitBill} />;
          case 1:
            return (
              <StoryPage
                title="Snap the receipt. Hovi fills it in."
                body="A receipt or payment screenshot gives the amount, the place and the date."
                picture={PICTURES.snap}
                onBack={back}
                onSkip={splitBill}
                footer={<Cta label="But Tavi only had ramen." onPress={next} />}
              >
                <SnapFrame key={run} paused={paused} />
              </StoryPage>
            );
          case 2:
            return (
              <StoryPage
                title="Split it how it happened."
                body="Equally by default. Or by shares, by amounts, or item by item off the receipt."
                picture={PICTURES.items}
                onBack={back}
                onSkip={splitBill}
                footer={<Cta label="Okay. Then what?" onPress={next} />}
              >
                <ItemsFrame key={run} paused={paused} />
              </StoryPage>
            );
          // Takes page 3 and anything above it. There is no skip here, since the main button
          // already goes where skipping would, and "Not now" closes without a destination.
          default:
            return (
              <StoryPage
                title="It lands on everyone's ledger."
                body="Each friend sees their part in the ledger you share. Settle up once, not bill by bill."
                picture={PICTURES.ledger}
                onBack={back}
                footer={
                  <ButtonColumn>
                    <Cta label="Split a bill" onPress={splitBill} />
                    <QuietButton title="Not now" onPress={close} />
                  </ButtonColumn>
                }
              >
                <LedgerFrame key={run} paused={paused} />
              </StoryPage>
            );
        }
      }}
    />
  );
}
