import { type Href, router } from 'expo-router';
import { useEffect, useState } from 'react';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { groupParam, type LoadedGroup, useGroup } from '@/core/groups/use-group';
import { useSession } from '@/core/session/session-provider';
import { track } from '@/core/statistics/usage-statistics';
import { askForPhotos, openPhoto } from '@/platform/photo-picker';
import { askPermission, showProblem } from '@/shell/alerts';
import { GroupToCome } from '@/shell/fallback/group-to-come';
import { goBackOr } from '@/shell/navigation/leave';
import { useGone } from '@/ui/base/use-gone';
import { categoryKeysToAsk } from '../category/guess-category';
import { laterFill, photoFill } from '../reading/photo-fill';
import { readPhoto } from '../reading/read-photo';
import { prepare } from '../reading/text-recogniser';
import type { PhotoReadResult } from '../records';
import { putScanHandoff } from './handoff';
import { ReadingSheet, type ReadingStage } from './reading-sheet';
import { ReceiptCamera } from './receipt-camera';

/** From a paper receipt to a new expense. */
export function ScanReceiptRoute() {
  const { group, isTrip, phase, error, refresh } = useGroup();
  if (!group) return <GroupToCome phase={phase} error={error} refresh={refresh} title="Scan receipt" />;
  return <HouseScan group={group} isTrip={isTrip} />;
}

type HouseScanProps = { group: NonNullable<LoadedGroup['group']>; isTrip: boolean };

function HouseScan({ group, isTrip }: HouseScanProps) {
  const { house } = useSession();
  const [uri, setUri] = useState<string | null>(null);
  const [stage, setStage] = useState<ReadingStage>('reading');
  const closed = useGone();
  const groupType = isTrip ? 'trip' : 'house';

  // The phone's own reader may have to fetch its model first.
  useEffect(() => void prepare(), []);

  async function read(photo: string, base64: string | null): Promise<void> {
    setUri(photo);
    setStage('reading');
    const result = await readPhoto({
      uri: photo,
      base64,
      categories: categoryKeysToAsk(groupType),
      onStage: setStage,
    }).catch((): PhotoReadResult => ({ kind: 'nothing' }));
    if (closed.current) return;
    track('receipt_scanned', { result: outcomeOf(result), context: groupType });
    const { fill = null, failure = null } = photoFill(result);
    const key = putScanHandoff({
      photo: { uri: photo, base64 },
      fill,
      failure,
      snapshot: result.kind === 'receipt' ? result.read.snapshot : null,
      later: laterFill(result),
    });
    const query = [`scan=${encodeURIComponent(key)}`, groupParam(group, house?.id)].filter(Boolean).join('&');
    router.replace(`/add-expense?${query}` as Href);
  }

  async function pickFromLibrary(): Promise<void> {
    try {
      if (!(await askForPhotos())) return askPermission('photos', 'pick receipt photos');
      const photo = await openPhoto('library');
      if (photo) await read(photo.uri, photo.base64 ?? null);
    } catch (error) {
      showProblem({ title: 'Couldn’t open your photos', ghost: 'page', error, retry: pickFromLibrary });
    }
  }

  function close(): void {
    closed.current = true;
    goBackOr('/');
  }

  return (
    <GestureHandlerRootView style={{ flex: 1 }}>
      <ReceiptCamera
        onCaptured={read}
        onPickFromLibrary={() => void pickFromLibrary()}
        onClose={close}
        reading={
          uri
            ? {
                uri,
                caption: 'Scanning receipt…',
                sweeping: true,
                sheetKey: 'reading',
                sheet: <ReadingSheet stage={stage} />,
                onBack: close,
              }
            : undefined
        }
      />
    </GestureHandlerRootView>
  );
}

function outcomeOf({ kind }: PhotoReadResult): 'ok' | 'limit' | 'failed' {
  if (kind === 'receipt' || kind === 'payment') return 'ok';
  return kind === 'too-many' ? 'limit' : 'failed';
}
