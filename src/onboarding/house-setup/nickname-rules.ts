import type { AddressParts } from '@/core/address';
import { cutText } from '@/money/text';

export const NICKNAME_MAX = 80;

/** By the last word of a street's name. */
const STREET_ABBREVIATIONS: Record<string, string> = {
  street: 'St',
  road: 'Rd',
  avenue: 'Ave',
  drive: 'Dr',
  place: 'Pl',
  lane: 'Ln',
  court: 'Ct',
  crescent: 'Cres',
  parade: 'Pde',
  terrace: 'Tce',
  boulevard: 'Bvd',
  close: 'Cl',
  circuit: 'Cct',
  grove: 'Gr',
  square: 'Sq',
  esplanade: 'Esp',
  parkway: 'Pkwy',
  rise: 'Rise',
  way: 'Way',
  highway: 'Hwy',
};

const singleSpaced = (text: string) => text.trim().replace(/\s+/g, ' ');

/** "Maple Street" as "Maple St"; a name of one word stays. */
export function abbreviateStreet(street: string): string {
  const words = singleSpaced(street).split(' ');
  const last = words[words.length - 1]!.toLowerCase();
  if (words.length > 1 && Object.hasOwn(STREET_ABBREVIATIONS, last)) {
    words[words.length - 1] = STREET_ABBREVIATIONS[last]!;
  }
  return words.join(' ');
}

/** Up to two names for a house, made from its address. */
export function nicknameSuggestions({ street, suburb }: Pick<AddressParts, 'street' | 'suburb'>): string[] {
  const road = abbreviateStreet(street);
  const place = singleSpaced(suburb);
  const names = [road && `${road} House`, place && `${place} Hovi`].map((name) =>
    cutText(name, NICKNAME_MAX),
  );
  return [...new Set(names.filter(Boolean))];
}

/** A nickname while it is typed: single spaces, one of them perhaps at its end. */
export const cleanNickname = (text: string) =>
  cutText(text.replace(/\s+/g, ' ').replace(/^ /, ''), NICKNAME_MAX);

export const nicknameReady = (nickname: string) => nickname.trim() !== '';
