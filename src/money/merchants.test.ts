/*
 * Checks that unknown categories fall back to "other", and that free text is matched to a merchant
 * by keyword and tidied into a title.
 */
import { categoriesFor, categoryInfo, HOUSE_CATEGORIES, TRIP_CATEGORIES } from './categories';
import { MERCHANTS, matchMerchant, merchantWords, tidyVendor } from './merchants';

test('what a group’s list lacks is "other"', () => {
  expect(categoryInfo('food', 'trip').label).toBe('Food & Drink');
  expect([null, '', 'food'].map((key) => categoryInfo(key, 'house').key)).toEqual([
    'other',
    'other',
    'other',
  ]);
  expect(categoryInfo('groceries', 'trip').key).toBe('other');
  expect([categoriesFor(), categoriesFor('trip')]).toEqual([HOUSE_CATEGORIES, TRIP_CATEGORIES]);
});

// "IGA" alone finds nothing because its keyword ends in a blank; joined with "weekly shop" it
// becomes "iga weekly shop" and matches. Curly apostrophes and dashes match through the plain form
// of the text.
test.each([
  [['dinner', 'Uber Eats'], 'Uber Eats'],
  [['uber home'], 'Uber'],
  [['IGA'], undefined],
  [['IGA', null, 'weekly shop'], 'IGA'],
  [['Eagle Boys'], 'AGL'],
  [['Origins Cafe'], 'Origin Energy'],
  [["Domino's Pizza"], "Domino's"],
  [['Hungry Jacks'], "Hungry Jack's"],
  [['McDonald’s'], "McDonald's"],
  [['7–Eleven'], '7-Eleven'],
  [[null, undefined, ''], undefined],
])('%p is paid to %p', (texts, label) => {
  expect(matchMerchant(...texts)?.label).toBe(label);
});

test('a merchant has a logo and words to be found by', () => {
  expect(MERCHANTS).toHaveLength(48);
  expect(matchMerchant('woolies')?.logoUrl).toMatch(/^https:.*woolworths\.com\.au.*64/);
  expect([merchantWords('woolies'), merchantWords('corner store')]).toEqual([
    'Woolworths woolworths woolies',
    '',
  ]);
});

// "woolies" keeps its own word, since a label replaces the text just when their letters and digits
// agree. Words with a capital stay as typed, and small words stay low except in first place.
test.each([
  ['woolies', 'Woolies'],
  ['woolworths', 'Woolworths'],
  ['big w', 'BIG W'],
  ['mcdonalds', "McDonald's"],
  ['7 eleven', '7-Eleven'],
  ['jb hifi', 'JB Hi-Fi'],
  ['  the  corner store ', 'The Corner Store'],
  ['fish and chips', 'Fish and Chips'],
  ['BWS liquor', 'BWS Liquor'],
  ['eBay', 'eBay'],
  ['123', '123'],
  [' ', null],
  [null, null],
])('the vendor "%s" is shown as %p', (vendor, title) => {
  expect(tidyVendor(vendor)).toBe(title);
});
