import { View } from 'react-native';
import { PAGE_PAD, space } from '../base/tokens';
import { SheetHead } from '../sheets/sheet-scroll';
import { RetryBanner } from './retry-banner';

type PageProblemProps = { problem: { message: string; retry?: () => unknown } | null };

/** Says that a step has failed, above what scrolls: its button may stand at the page's end, and is answered there too. */
export const PageProblem = ({ problem }: PageProblemProps) =>
  problem && (
    <SheetHead>
      <View style={{ padding: PAGE_PAD, paddingBottom: space[2] }}>
        <RetryBanner message={problem.message} onRetry={problem.retry} />
      </View>
    </SheetHead>
  );
