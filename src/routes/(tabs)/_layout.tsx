import { TabsLayout } from '@/shell/tabs/tabs-layout';

export { TabsErrorBoundary as ErrorBoundary } from '@/shell/fallback/error-screen';

export const unstable_settings = { anchor: 'index' };

export default TabsLayout;
