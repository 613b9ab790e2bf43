/*
 * Holds the edits to a house's address and name and decides how they get saved. save() goes
 * straight to storeName when just the name differs, to store when the place is already known, and
 * otherwise to check, which looks the address up and opens a review. Confirming that review leads
 * back to store. Each route that succeeds ends in finish, which refreshes the house and leaves the
 * page. The routes share busy, problem and review, and a failure leaves a problem whose retry
 * remembers what to repeat.
 */
import { useState } from 'react';
import { type AddressParts, addressFromHouse, formatAddress, geocodeQuery } from '@/core/address';
import { failureWords, isRefusal } from '@/core/problems';
import type { GroupRecord } from '@/core/records';
import { useSession } from '@/core/session/session-provider';
import { useConfirm } from '@/shell/confirm';
import { useLeave } from '@/shell/navigation/leave';
import { showToast } from '@/ui/toasts';
import { geocodeAll } from '../places/geocoder';
import { type HousePlace, renameHouse, saveHouseAddress } from './house-address-data';
import { type Review, reviewOf } from './review';

/**
 * Without a retry there is just the message: the input must change first, or the backend has
 * refused.
 */
type Problem = {
  message: string;
  /** What a further try does: save what the form holds by then, or store this very address. */
  retry?: 'save' | { address: AddressParts; place: HousePlace | null };
};

/** An edit of these moves the house; its unit and number don't. */
const MOVING_PARTS: readonly (keyof AddressParts)[] = ['street', 'suburb', 'state', 'postcode'];

/** Where a house lies; null when it has no place on the map. */
const placeOf = ({ lat, lng, place_id }: GroupRecord): HousePlace | null =>
  Number.isFinite(lat) && Number.isFinite(lng) ? { lat: lat!, lng: lng!, placeId: place_id ?? null } : null;

/** The house's name and address as they are edited, checked and saved. */
export function useHouseAddress(house: GroupRecord, isAdmin: boolean) {
  const { refreshHouse } = useSession();
  const confirm = useConfirm();
  const leave = useLeave('/house');
  // What a housemate changes meanwhile is not taken back: only what differs from this is saved.
  const [opened] = useState(house);
  const openedParts = addressFromHouse(opened);
  const [name, setName] = useState(opened.name);
  const [parts, setParts] = useState(openedParts);
  /** Where the picked address lies. */
  const [picked, setPicked] = useState<HousePlace | null>(null);
  const [busy, setBusy] = useState(false);
  const [problem, setProblem] = useState<Problem | null>(null);
  const [review, setReview] = useState<Review | null>(null);

  // An emptied name counts as unchanged, so clearing the field can't wipe the house's name.
  const newName = name.trim();
  const nameChanged = isAdmin && newName !== '' && newName !== opened.name;
  // A picked address counts as a change even if its text equals the old one, since its coordinates
  // may differ.
  const addressChanged = picked !== null || formatAddress(parts) !== formatAddress(openedParts);
  // The unit is blanked on both sides: going from unit 2 to unit 3 keeps the stored coordinates
  // and needs no lookup.
  const isSameBuilding =
    formatAddress({ ...parts, unit: '' }) === formatAddress({ ...openedParts, unit: '' });
  // Null sends save() to the lookup.
  const place = picked ?? (isSameBuilding ? placeOf(opened) : null);

  async function finish(addressSaved: boolean): Promise<void> {
    await refreshHouse();
    const both = addressSaved && nameChanged;
    showToast(both ? 'Name and address saved' : addressSaved ? 'Address saved' : 'Name saved');
    leave();
  }

  // The address goes first, then the name. The review closes as soon as the address is stored, so
  // if the rename fails the form is back in view. A retry repeats this very address, which may
  // hold the geocoder's completions that the form lacks, but takes the name as it reads by then.
  async function store(address: AddressParts, place: HousePlace | null): Promise<void> {
    setProblem(null);
    setBusy(true);
    try {
      await saveHouseAddress(house.id, address, place);
      setReview(null);
      if (nameChanged) await renameHouse(house.id, newName);
      await finish(true);
    } catch (error) {
      setProblem({
        message: failureWords(error, 'Couldn’t save the address.'),
        retry: isRefusal(error) ? undefined : { address, place },
      });
    }
    setBusy(false);
  }

  async function storeName(): Promise<void> {
    setBusy(true);
    try {
      await renameHouse(house.id, newName);
      await finish(false);
    } catch (error) {
      const message = failureWords(error, 'Couldn’t save the name.');
      setProblem({ message, retry: isRefusal(error) ? undefined : 'save' });
    }
    setBusy(false);
  }

  // With no match the user may still save the address as typed, without a place on the map. Busy
  // ends before the review or the question opens, and store sets it again.
  async function check(): Promise<void> {
    setBusy(true);
    try {
      const [first, ...others] = await geocodeAll(geocodeQuery(parts));
      setBusy(false);
      if (first) setReview(reviewOf(parts, [first, ...others]));
      else if (await confirm('address.saveTyped')) await store(parts, null);
    } catch (error) {
      setBusy(false);
      setProblem({ message: failureWords(error, 'Couldn’t check the address.'), retry: 'save' });
    }
  }

  async function save(): Promise<void> {
    setProblem(null);
    // This comes before the check of street and suburb, so a house without a full address can
    // still be renamed. With nothing changed the page just closes.
    if (!addressChanged) return nameChanged ? storeName() : void leave();
    if (!parts.street.trim() || !parts.suburb.trim()) {
      return setProblem({ message: 'Enter at least a street and a suburb.' });
    }
    return place ? store(parts, place) : check();
  }

  const retry = problem?.retry;
  const tryAgain = () => void (retry === 'save' ? save() : retry && store(retry.address, retry.place));

  return {
    name,
    setName,
    parts,
    edit(part: keyof AddressParts, text: string): void {
      // A new street, suburb, state or postcode drops the picked place. A new number keeps its
      // coordinates but loses the place id, and a new unit keeps both.
      setParts((known) => ({ ...known, [part]: text }));
      if (MOVING_PARTS.includes(part)) setPicked(null);
      else if (part === 'number') setPicked((known) => known && { ...known, placeId: null });
    },
    /** Takes an address over from the search. */
    take(found: AddressParts, place: HousePlace): void {
      // A search result without a unit keeps the one already typed.
      setParts((typed) => ({ ...found, unit: found.unit || typed.unit }));
      setPicked(place);
    },
    changed: nameChanged || addressChanged,
    busy,
    problem: problem && { message: problem.message, retry: retry && tryAgain },
    save,

    review,
    // Just the suburb's text changes; the coordinates stay those of the first match.
    setSuburb: (suburb: string) => setReview((open) => open && { ...open, parts: { ...open.parts, suburb } }),
    closeReview: () => setReview(null),
    confirmReview: () => {
      if (review) void store(review.parts, { ...review.place, placeId: null });
    },
  };
}
