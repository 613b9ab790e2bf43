import { FeedbackFloat } from '@/feedback/sending/feedback-float';
import { RootLayout } from '@/shell/start/root-layout';
import { WaitingSplitPhotos } from '@/splits/waiting-photos';

export { ErrorBoundary } from '@/shell/fallback/error-screen';

/** A screen opened by its link stands over the tabs. */
export const unstable_settings = { anchor: '(tabs)' };

export default function Layout() {
  return (
    <RootLayout>
      <WaitingSplitPhotos />
      <FeedbackFloat />
    </RootLayout>
  );
}
