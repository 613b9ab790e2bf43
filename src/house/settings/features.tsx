/*
 * Lists the launched features as switches that admins can throw and other members can only see. A
 * throw joins a queue that writes one change at a time and then refreshes the house; the switches
 * take their position from that house, not from a state of their own.
 */
import { useRef, useState } from 'react';
import { isFeatureOn, LAUNCHED_FEATURES, setFeature } from '@/core/flags/house-features';
import { isAdminOf } from '@/core/groups/find-member';
import type { GroupRecord } from '@/core/records';
import { useActiveMembers, useSession } from '@/core/session/session-provider';
import { showProblem } from '@/shell/alerts';
import { HousePage } from '@/shell/fallback/house-page';
import { colors, Group, ListRow, Screen, space, Text, Toggle } from '@/ui';

/** Switches what the house uses on and off, for all its members. */
export function Features() {
  return <HousePage title="House features">{(house) => <FeatureSwitches house={house} />}</HousePage>;
}

function FeatureSwitches({ house }: { house: GroupRecord }) {
  const { session } = useSession();
  const isAdmin = isAdminOf(useActiveMembers(), session?.user.id);
  const { writing, toggle } = useFeatureSwitches(house);
  return (
    <Screen>
      <Text color={colors.textMuted} style={{ marginBottom: space[5] }}>
        {`Turn off what ${house.name} doesn't use and it disappears from the app for everyone.`}
      </Text>
      <Group title="Daily life" footer={isAdmin ? undefined : 'Only a house admin can change these.'}>
        {LAUNCHED_FEATURES.map(({ key, title, blurb, icon }) => (
          <ListRow
            key={key}
            hoviIcon={icon}
            title={title}
            caption={blurb}
            right={
              <Toggle
                label={title}
                value={isFeatureOn(house, key)}
                disabled={!isAdmin || writing === key}
                onValueChange={(on) => void toggle(key, on)}
              />
            }
          />
        ))}
      </Group>
    </Screen>
  );
}

function useFeatureSwitches(house: GroupRecord) {
  const { refreshHouse } = useSession();
  // The key of the switch thrown last, which stays disabled until its change is done; null when
  // there is none.
  const [writing, setWriting] = useState<string | null>(null);
  /** Changes go one after another: each begins with the result of the last. */
  const queue = useRef(Promise.resolve());

  // Catches its own failure, so the queue's promise still resolves. A rejected one would make each
  // later then() skip its change.
  async function change(key: string, on: boolean): Promise<void> {
    try {
      await setFeature(house.id, key, on);
      await refreshHouse();
    } catch (error) {
      showProblem({
        title: 'Couldn’t change the house features',
        error,
        ghost: 'tiles',
        nothingChanged: true,
        // Goes through toggle again, so a retry joins the end of the queue instead of running
        // beside another write.
        retry: () => toggle(key, on),
      });
    }
    // Clears only its own key. With alerts thrown and then shopping, writing is already "shopping"
    // when alerts finishes, and that switch must stay disabled.
    setWriting((current) => (current === key ? null : current));
  }

  function toggle(key: string, on: boolean): Promise<void> {
    setWriting(key);
    // Kept in a ref, so a second throw before the next render still chains onto the first.
    queue.current = queue.current.then(() => change(key, on));
    return queue.current;
  }

  return { writing, toggle };
}
