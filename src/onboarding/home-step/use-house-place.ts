import { useEffect, useRef, useState } from 'react';
import type { PickedAddress } from '@/core/address';
import { fetchProfileAddress } from '@/core/people/home-address';
import { useSession } from '@/core/session/session-provider';
import { settleWithin } from '@/core/settle-within';
import { lookUpFailure, useAddressSearch } from '@/house';
import { hapticSelect } from '@/platform/haptics';
import { addressHasHovi } from '../onboarding-data';

/** The longest wait for whether a house is at a place. */
const LOOK_MS = 3000;

type Options = {
  open: boolean;
  /** No house is at the chosen place. */
  onFree: () => void;
};

/**
 * The address of a house to start: typed, chosen from the suggestions, or the user's own to begin with. Typing or
 * choosing again outdates every look-up that still runs.
 */
export function useHousePlace({ open, onFree }: Options) {
  const { session } = useSession();
  const userId = session?.user.id;
  const [text, setText] = useState('');
  const [picked, setPicked] = useState<PickedAddress | null>(null);
  const [houseHere, setHouseHere] = useState(false);
  const [choosing, setChoosing] = useState(false);
  const newest = useRef(0);
  const search = useAddressSearch(text, open && picked === null);

  /** Whether a house is at the chosen place, as soon as that is known. */
  const looking = useRef<Promise<boolean>>(Promise.resolve(false));

  /** Takes the place, and then asks for a house there. Null when the place is no longer wanted by the answer. */
  async function pick(place: PickedAddress, number: number): Promise<boolean | null> {
    if (number !== newest.current) return null;
    setPicked(place);
    setText(place.formatted);
    looking.current = settleWithin(addressHasHovi(place.placeId), LOOK_MS, null).then(Boolean);
    const here = await looking.current;
    if (number !== newest.current) return null;
    setHouseHere(here);
    return here;
  }

  const prefilled = useRef(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: begins with the user's own address, once
  useEffect(() => {
    if (!userId || !open || prefilled.current) return;
    prefilled.current = true;
    const number = newest.current;
    void fetchProfileAddress(userId)
      .then((place) => place && pick(place, number))
      .catch(() => {});
  }, [userId, open]);

  return {
    text,
    picked,
    houseHere,
    /** The running question's answer, for who is quicker than that. */
    isHouseHere: () => looking.current,
    suggestions: search.suggestions,
    searching: search.searching || choosing,
    error: search.error,
    type(typed: string) {
      newest.current += 1;
      setText(typed);
      setPicked(null);
      setHouseHere(false);
      setChoosing(false);
      search.setError(null);
    },
    async choose(placeId: string) {
      hapticSelect();
      newest.current += 1;
      const number = newest.current;
      setChoosing(true);
      search.setError(null);
      try {
        const place = await search.retrieve(placeId);
        if (number === newest.current && (await pick(place, number)) === false) onFree();
      } catch (error) {
        if (number === newest.current) search.setError(lookUpFailure(error));
      }
      if (number === newest.current) setChoosing(false);
    },
  };
}
