import { useEffect } from 'react';
import { createSharedValue } from '@/core/data/shared-value';
import { readPushPermission } from '@/platform/push';

export type PushPermissionState = 'unknown' | 'granted' | 'can-ask' | 'blocked';

/** Known to every finish screen of this run. */
const permission = createSharedValue<PushPermissionState>('unknown');

export const setPushPermission = permission.set;

/** What the phone says of notifications, read anew whenever the screen opens. */
export function usePushPermission(): PushPermissionState {
  useEffect(() => {
    readPushPermission().then(
      ({ granted, canAskAgain }) => permission.set(granted ? 'granted' : canAskAgain ? 'can-ask' : 'blocked'),
      () => permission.set('can-ask'),
    );
  }, []);
  return permission.useValue();
}
