/*
 * Puts the three scenes into words for a screen reader. The sentences are built from the same demo
 * data as the frames, so words and pictures agree, and they give the final figures rather than the
 * steps of the animation. They are put together once, when the module loads.
 */
import { money } from '@/first-run/story-kit';
import {
  EQUAL_LABEL,
  equalParts,
  itemParts,
  LINES,
  ledgerHero,
  lineWho,
  owedToYou,
  PHOTO_LINE,
  personName,
  SPLIT_PEOPLE,
  SPLIT_TITLE,
  SPLIT_TOTAL_CENTS,
} from '../../split-demo';

const inOrder = (people: readonly string[]) => people.join(', ');

function snapPicture(): string {
  const each = money(equalParts().you ?? 0);
  const bill = `${money(SPLIT_TOTAL_CENTS)}, read from your photo, ${PHOTO_LINE}`;
  const table = `${SPLIT_TITLE}, with ${inOrder(SPLIT_PEOPLE.map(personName))}`;
  return `New split, filled in from a photo: ${bill}. ${table}. ${EQUAL_LABEL}, each pays ${each}.`;
}

/**
 * Follows the frame from top to bottom: the lines with their prices and owners, then the amounts
 * per person, with 0 for somebody who has no part.
 */
function itemsPicture(): string {
  const parts = itemParts();
  const lines = LINES.map((line) => `${line.name} ${money(line.cents)}, ${lineWho(line)}`).join('. ');
  const owes = SPLIT_PEOPLE.map((who) => `${personName(who)} ${money(parts[who] ?? 0)}`);
  return `Split by items. ${lines}. Who owes what: ${inOrder(owes)}.`;
}

function ledgerPicture(): string {
  const { label, netCents, chip } = ledgerHero();
  const friends = owedToYou().map(({ who, cents }) => `${personName(who)}, ${money(cents)}`);
  return `Your ledger: ${label}, ${money(netCents)}, ${chip}. Friends: ${friends.join('. ')}.`;
}

/** What a screen reader says of the scenes. */
export const PICTURES = { snap: snapPicture(), items: itemsPicture(), ledger: ledgerPicture() };
