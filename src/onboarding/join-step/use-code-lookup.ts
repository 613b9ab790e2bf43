import { useEffect, useRef, useState } from 'react';
import type { HouseInvitePreview } from '@/core/invitations/group-previews';
import { codeFieldValue, normaliseInviteCode } from '@/core/invitations/join-codes';
import { CODE_UNKNOWN, PREVIEW_HOUSE_ID } from '@/first-run/flow';
import { hapticSlideCommit, hapticToggle } from '@/platform/haptics';
import { fetchCardExtras, type HouseCardExtras } from '../onboarding-data';
import { SUCCESS_BEAT_MS } from '../scanning';
import { type CodeCheck, checkHouseCode, UNCHECKED } from './check-house-code';

type Via = 'code' | 'qr';
export type Found = { preview: HouseInvitePreview; via: Via };

const SAMPLE: HouseInvitePreview = {
  house_id: PREVIEW_HOUSE_ID,
  name: 'Sample St Hovi',
  address: '3/15 Sample Street, Sampleton NSW 2000',
  member_count: 4,
  group_type: 'house',
};

type Lookup = {
  checking: boolean;
  /** Why the last look-up or join came to nothing. */
  problem: string | null;
  /** Six characters led nowhere, but a longer code may be on its way. */
  keepTyping: boolean;
  found: Found | null;
  extras: HouseCardExtras | null;
};

const NOTHING: Lookup = { checking: false, problem: null, keepTyping: false, found: null, extras: null };

type Options = {
  houseId: string | null;
  /** Every code finds a sample house. */
  preview: boolean;
  /** The code takes over a spot, which has a screen of its own. */
  onClaim: (code: string, via: Via) => void;
  onFound: () => void;
};

/** The field for a house's code, and what the code in it leads to. The newest entry wins. */
export function useCodeLookup({ houseId, preview, onClaim, onFound }: Options) {
  const [code, setCode] = useState('');
  const [lookup, setLookup] = useState(NOTHING);
  const newest = useRef(0);
  const lastVia = useRef<Via>('code');
  const { found } = lookup;

  const [revealed, setRevealed] = useState<Found | null>(null);
  useEffect(() => {
    if (!found) return;
    const timer = setTimeout(() => setRevealed(found), SUCCESS_BEAT_MS);
    return () => clearTimeout(timer);
  }, [found]);

  /** Begins a new entry; its number tells whether it is still the newest. */
  function begin(text: string, problem: string | null = null): number {
    newest.current += 1;
    setCode(text);
    setLookup({ ...NOTHING, problem });
    return newest.current;
  }

  async function lookUp(wanted: string, via: Via, number: number): Promise<void> {
    lastVia.current = via;
    setLookup({ ...NOTHING, checking: true });
    const check: CodeCheck = preview
      ? { kind: 'found', preview: SAMPLE }
      : await checkHouseCode(wanted, houseId).catch(() => ({ kind: 'problem', message: UNCHECKED }));
    if (number !== newest.current) return;
    if (check.kind === 'problem') {
      const mayGoOn = via === 'code' && wanted.length === 6 && check.message === CODE_UNKNOWN;
      setLookup(mayGoOn ? { ...NOTHING, keepTyping: true } : { ...NOTHING, problem: check.message });
      return;
    }
    hapticSlideCommit();
    if (check.kind === 'claim') {
      setLookup(NOTHING);
      onClaim(wanted, via);
      return;
    }
    onFound();
    const extras = preview ? { people: 3, seats: 1, faces: [] } : null;
    setLookup({ ...NOTHING, found: { preview: check.preview, via }, extras });
    if (preview || check.preview.group_type !== 'house') return;
    const card = await fetchCardExtras(wanted);
    if (number === newest.current) setLookup((now) => ({ ...now, extras: card }));
  }

  return {
    ...lookup,
    code,
    /** Set once the find has been seen for a moment. */
    revealed: found !== null && revealed === found,
    /** Looks the code up once more, where that has failed. */
    again: lookup.problem === UNCHECKED ? () => void lookUp(code, lastVia.current, begin(code)) : null,
    type(text: string) {
      const { code: typed, notOurs } = codeFieldValue(text);
      if (notOurs) return void begin('', 'That link isn’t a Hovi invite.');
      if (typed === code) return;
      if (typed.length > code.length) hapticToggle();
      const number = begin(typed);
      if (normaliseInviteCode(typed)) void lookUp(typed, 'code', number);
    },
    scan(scanned: string) {
      if (found || lookup.checking) return;
      void lookUp(scanned, 'qr', begin(scanned));
    },
    setProblem: (problem: string | null) => setLookup((now) => ({ ...now, problem })),
  };
}
