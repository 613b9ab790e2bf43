/*
 * Holds the new-house form and turns it into a house. `create` checks the fields, waits for the
 * look-up at the address, makes the house, brings its name and address up to date, saves its
 * features and refreshes the session. A failed save stops the run, and `made` lets the next try
 * carry on from there.
 */
import { useRef, useState } from 'react';
import type { TextInput } from 'react-native';
import { useSession } from '@/core/session/session-provider';
import { attempt, defaultFeatures, type FlowEffects, useFlow } from '@/first-run/flow';
import { saveHouseAddress } from '@/house';
import { hapticSuccess } from '@/platform/haptics';
import { showProblem } from '@/shell/alerts';
import { useHousePlace } from './use-house-place';

/** The form for a new house, and making the house. It outlives its panel: nothing typed is lost by looking elsewhere. */
export function useNewHouse(open: boolean) {
  const { refreshHouse } = useSession();
  const { effects } = useFlow();
  const addressField = useRef<TextInput>(null);
  const nameField = useRef<TextInput>(null);
  const place = useHousePlace({
    open,
    // The name field is mounted only after the pick has rendered, so focus has to wait a moment.
    onFree: () => setTimeout(() => nameField.current?.focus(), 250),
  });
  const [name, setName] = useState('');
  const [features, setFeatures] = useState(defaultFeatures);
  // Holds the address and not a plain yes, so agreeing to a second house at one place doesn't
  // count for the next.
  const [startAnyway, setStartAnyway] = useState<string | null>(null);
  const [showErrors, setShowErrors] = useState(false);
  const [busy, setBusy] = useState(false);
  /** A second try must not make a second house. */
  const made = useRef<Awaited<ReturnType<FlowEffects['createHouse']>> | null>(null);

  const { picked } = place;
  const taken = picked !== null && place.houseHere && startAnyway !== picked.formatted;
  const noPlace = showErrors && !picked;
  const noName = showErrors && !name.trim();

  async function create(): Promise<void> {
    if (busy) return;
    if (!picked || !name.trim()) {
      setShowErrors(true);
      (picked ? nameField : addressField).current?.focus();
      return;
    }
    setBusy(true);
    // A quick press can come before `houseHere` is known, so the running look-up is awaited here.
    if ((await place.isHouseHere()) && startAnyway !== picked.formatted) return setBusy(false);
    const fail = (title: string, error: unknown, nothingChanged = false) => {
      setBusy(false);
      showProblem({ title, ghost: 'tiles', error, nothingChanged, retry: () => void create() });
    };
    if (!made.current) {
      const created = await attempt(() =>
        effects.createHouse({ name: name.trim(), address: picked, placeId: picked.placeId }),
      );
      if (!created.ok) return fail('Couldn’t create your house', created.error, true);
      made.current = created.value;
    }
    const house = made.current;
    // An earlier try may have made it, with the name and address that stood there then.
    const wanted = name.trim();
    // A house made as 'Elm' whose settings failed, tried again as 'Elm House', is renamed and not
    // made twice.
    if (house.name !== wanted) {
      const renamed = await attempt(() => effects.renameHouse({ houseId: house.id, name: wanted }));
      if (!renamed.ok) return fail('Your house is made, but its name didn’t save', renamed.error);
      // Written to the object in `made`, so a further try skips the rename.
      house.name = wanted;
    }
    if (house.address !== picked.formatted) {
      const moved = await attempt(() => saveHouseAddress(house.id, picked.parts, picked));
      if (!moved.ok) return fail('Your house is made, but its address didn’t save', moved.error);
      house.address = picked.formatted;
    }
    const settled = await attempt(() => effects.settleHouse({ house, features }));
    if (!settled.ok) return fail('Your house is made, but its settings didn’t save', settled.error);
    hapticSuccess();
    setBusy(false);
    // The gate leads somebody with a house on to the app.
    await refreshHouse().catch(() => {});
  }

  return {
    addressField,
    nameField,
    place,
    name,
    setName,
    features,
    setFeatures,
    taken,
    startAnyway: () => setStartAnyway(picked?.formatted ?? null),
    noPlace,
    noName,
    busy,
    create,
  };
}

export type NewHouse = ReturnType<typeof useNewHouse>;
