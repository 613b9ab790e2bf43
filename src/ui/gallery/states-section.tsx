/*
 * Puts toasts, offline notices, an empty state, loading skeletons and ghost sketches on one page.
 * Nearly all of it is fixed; the one piece of state counts presses on Undo and serves as the key
 * of the second toast.
 */
import { useState } from 'react';
import { View } from 'react-native';
import {
  Button,
  Card,
  EmptyState,
  Ghost,
  ListRow,
  OfflineNotice,
  Row,
  Screen,
  SkeletonCircle,
  SkeletonLine,
  space,
  Toast,
} from '@/ui';
import type { GhostKind } from '../states/ghost';
import { Specimen } from './specimen';

/**
 * As `onHide` it changes no state, so the toasts stay mounted.
 */
const nothing = () => {};

/**
 * Pairs of a sketch and the badge on it. The kind is the React key and must not repeat, while a
 * badge may: '0' stands here three times. The four ghosts drawn after this list show the small
 * size, an icon in place of a badge, and wrapped content with and without `solid`.
 */
const GHOSTS: [GhostKind, string][] = [
  ['rows', '0'],
  ['balance', '✓'],
  ['person', '+'],
  ['checklist', '×'],
  ['trip', '?'],
  ['tiles', 'i'],
  ['chat', '!'],
  ['calendar', '0'],
  ['settings', '0'],
  ['page', '?'],
];

export function StatesSection() {
  // Pressing Undo takes this from 0 to 1, and the changed key makes React throw the toast away and
  // mount a fresh one, which then runs from its start again. Without the key the same toast would
  // simply stay.
  const [undone, setUndone] = useState(0);
  return (
    <Screen topInset>
      <View style={{ gap: space[2], marginBottom: space[4] }}>
        {/* These stay: nobody takes them away when their time is over. */}
        <Toast message="Copied the PayID" onHide={nothing} />
        <Toast
          key={undone}
          message="Moved “Groceries for the long weekend in Lorne” to the bin"
          action={{ label: 'Undo', onPress: () => setUndone(undone + 1) }}
          onHide={nothing}
        />
      </View>
      <OfflineNotice onRetry={nothing} style={{ marginBottom: space[3] }} />
      <OfflineNotice />
      <EmptyState
        ghost="chat"
        badge="✓"
        title="Nothing new in here"
        hint="When somebody adds an expense or sends an alert, you will read it here first."
        action={{ title: 'Say hello', onPress: nothing }}
      />
      <Specimen title="Loading">
        <Card>
          {[120, 168, 96].map((width) => (
            <Row key={width} style={{ gap: space[3], paddingVertical: space[2] }}>
              <SkeletonCircle size={40} />
              <View style={{ flex: 1, gap: space[2] }}>
                <SkeletonLine width={width} />
                <SkeletonLine width="80%" height={8} tone={0.06} />
              </View>
            </Row>
          ))}
        </Card>
      </Specimen>
      <Specimen title="Sketches">
        <View
          style={{ flexDirection: 'row', flexWrap: 'wrap', gap: 36, rowGap: space[6], paddingTop: space[5] }}
        >
          {GHOSTS.map(([kind, badge]) => (
            <Ghost key={kind} kind={kind} badge={badge} />
          ))}
          <Ghost size="sm" badge="✓" />
          <Ghost size="sm" icon="trash-outline" />
          <Ghost solid badge="×">
            <ListRow title="Groceries" caption="Paid by Sam" value="$86.40" bare first />
          </Ghost>
          <Ghost badge="×">
            <Button title="A button" small />
          </Ghost>
        </View>
      </Specimen>
    </Screen>
  );
}
