/*
 * Shows retry banners, a restored draft, skeleton rows and the signs of a refresh. Pulling the
 * list, the first banner's retry and the Refresh button all call the same `refresh`, whose flag
 * drives both the pull control and the house indicator.
 */
import { useState } from 'react';
import { ScrollView, View } from 'react-native';
import { Button, colors, PAGE_PAD, space } from '@/ui';
import { SkeletonRows } from '../skeletons';
import { AppRefreshControl, DraftRestored, HouseRefreshIndicator, RetryBanner } from '../states';
import { undoStore } from '../toasts';
import { Specimen } from './specimen';

export function StatusSection() {
  const [refreshing, setRefreshing] = useState(false);
  // Nothing is loaded; the flag goes up and a timer takes it down after 3000 ms.
  const refresh = () => {
    setRefreshing(true);
    setTimeout(() => setRefreshing(false), 3000);
  };
  // The indicator is a sibling of the scroll view, not a child, so it doesn't scroll away with the
  // content.
  return (
    <View style={{ flex: 1, backgroundColor: colors.bg }}>
      <ScrollView
        refreshControl={<AppRefreshControl refreshing={refreshing} onRefresh={refresh} />}
        contentContainerStyle={{ padding: PAGE_PAD, gap: space[3] }}
      >
        <Specimen title="Failed">
          <RetryBanner message="Couldn't load the alerts." onRetry={refresh} />
          <RetryBanner message="Couldn’t save the note." />
        </Specimen>
        <Specimen title="Drafts">
          <DraftRestored onClear={() => {}} />
        </Specimen>
        <Specimen title="Loading anew">
          <Button
            title="Delete"
            variant="secondary"
            onPress={() => undoStore.show('“Oat milk” deleted', async () => undoStore.note('Undone'))}
          />
          <Button title="Refresh" variant="secondary" onPress={refresh} />
          <SkeletonRows count={8} />
        </Specimen>
      </ScrollView>
      <HouseRefreshIndicator refreshing={refreshing} />
    </View>
  );
}
