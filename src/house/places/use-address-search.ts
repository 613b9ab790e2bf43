import { useEffect, useRef, useState } from 'react';
import type { PickedAddress } from '@/core/address';
import { failureWords } from '@/core/problems';
import {
  type AddressSuggestion,
  newPlacesSession,
  retrieveAustralianAddress,
  suggestAustralianAddresses,
} from './places';

const PAUSE_MS = 350;
const MIN_LENGTH = 3;
const UNAVAILABLE = 'Address search is unavailable. Try again in a moment.';

/** Suggestions for an address, asked for whenever the typing pauses; while off, there are none. */
export function useAddressSearch(text: string, on = true) {
  const query = text.trim();
  const searches = on && query.length >= MIN_LENGTH;
  const [suggestions, setSuggestions] = useState<AddressSuggestion[]>([]);
  const [searching, setSearching] = useState(false);
  const [error, setError] = useState<string | null>(null);
  /** Ties the suggestions of one search to the look-up of the chosen place. */
  const token = useRef<string | null>(null);
  const tokenNow = () => {
    token.current ??= newPlacesSession();
    return token.current;
  };

  if (!searches && (suggestions.length || searching)) {
    setSuggestions([]);
    setSearching(false);
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: the token is made once for many searches
  useEffect(() => {
    if (!searches) return;
    let latest = true;
    const timer = setTimeout(async () => {
      setSearching(true);
      setError(null);
      try {
        const found = await suggestAustralianAddresses(text, tokenNow());
        if (latest) setSuggestions(found);
      } catch (thrown) {
        if (!latest) return;
        setSuggestions([]);
        setError(failureWords(thrown, UNAVAILABLE));
      }
      if (latest) setSearching(false);
    }, PAUSE_MS);
    return () => {
      latest = false;
      clearTimeout(timer);
    };
  }, [text, searches]);

  return {
    suggestions,
    searching,
    error,
    setError,
    /** The whole address of a suggestion; the next search is a new one. */
    async retrieve(placeId: string): Promise<PickedAddress> {
      const place = await retrieveAustralianAddress(placeId, tokenNow());
      token.current = null;
      return { ...place, placeId };
    },
  };
}
