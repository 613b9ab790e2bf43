import { askedCategory, categoryKeysToAsk, guessCategory, guessTyped } from './guess-category';

const items = (names: string) => names.split(', ').map((name) => ({ name }));

test.each([
  ['Coles', 'groceries', 'food'],
  ['C0LES SUPERMARKETS', 'groceries', 'food'],
  ['Woolworth', 'groceries', 'food'],
  ['Bunings', 'household', 'shopping'],
  ['Colse', null, null],
  ["McDonald's", 'eating_out', 'food'],
  ['BP', null, 'fuel'],
  ['Kmart', 'household', 'shopping'],
  ['Hill St Butcher', 'groceries', 'food'],
])('%j is a shop', (merchant, house, trip) => {
  expect(guessCategory({ merchant }, 'house')).toBe(house);
  expect(guessCategory({ merchant }, 'trip')).toBe(trip);
});

test('what was bought decides where a shop sells several things', () => {
  const guess = (merchant: string | null, names: string, type = 'house') =>
    guessCategory({ merchant, items: items(names) }, type);
  expect(guess('BP', 'Milk 2L, Bread')).toBe('groceries');
  expect(guess('BP', 'Unleaded 91')).toBeNull();
  expect(guess('BP', 'Unleaded 91', 'trip')).toBe('fuel');
  expect(guess('Night Owl', 'unleaded')).toBe('groceries');
  expect(guess('Uniqlo', 'milk, bread')).toBeNull();
});

test('a meal is known by its tip or its table, whatever was in it', () => {
  const dishes = 'Butter chicken, Garlic naan, Saffron rice';
  expect(guessCategory({ merchant: 'Spice Route', items: items(dishes) })).toBe('groceries');
  expect(guessCategory({ merchant: 'Spice Route', items: items(`${dishes}, Tip`) })).toBe('eating_out');
  expect(guessCategory({ items: items(dishes), atTable: true }, 'trip')).toBe('food');
  expect(guessCategory({ items: items('Tip Top bread, Milk, Dasher tip') })).toBe('groceries');
});

test.each([
  ['milk', 'groceries'],
  ['milk, xyz', null],
  ['milk, latte', null],
  ['milk, latte, bread', 'groceries'],
  ['garlic bread', null],
])('%j alone is %j', (names, category) => {
  expect(guessCategory({ items: [...items(names), { name: 'latte', voided: true }, { name: ' ' }] })).toBe(
    category,
  );
});

test.each([
  ['power bill', 'bills', null],
  ['dinner and drinks', 'eating_out', 'food'],
  ['dinner · uber', null, null],
  ['dinner · uber eats', 'eating_out', 'food'],
  ['fuel and groceries', null, null],
  ['rent', 'rent', null],
  ['rent a car', null, 'transport'],
  ['Origin · Origin', 'bills', null],
  ['Sam Lee · Power', 'bills', null],
  ['Sam Lee · Sparkling water', null, null],
])('%j is about something', (text, house, trip) => {
  expect(guessCategory({ text }, 'house')).toBe(house);
  expect(guessCategory({ text }, 'trip')).toBe(trip);
});

test.each([
  ['Electricity', 'bills'],
  ['Gas bill', 'bills'],
  ['Electric bill', 'bills'],
  ['Water', 'bills'],
  ['Gas bills', 'bills'],
  ['Quarterly water', 'bills'],
  ['Internet', 'internet'],
  ['Rent', 'rent'],
  ['Woolies', 'groceries'],
  ['Things', null],
  ['Water and gas for June 2026', 'bills'],
  ['Sparkling water', null],
  ['Gas for the bbq', null],
  ['Power drill', 'household'],
  ['Rent a movie', null],
  ['Phone', 'internet'],
  ['Phone case', null],
  ['Oat milk', 'groceries'],
  ['Beers', 'groceries'],
  ['Toilet paper', 'groceries'],
  ['Bread knife', null],
])('%j typed for an expense', (text, category) => {
  expect(guessTyped(text, 'house')).toBe(category);
});

test('what people write about a way to travel is no outing', () => {
  const typed = ['Train tickets', 'Ferry', 'Concert tickets'];
  expect(typed.map((text) => guessTyped(text, 'trip'))).toEqual(['transport', 'transport', 'activities']);
});

test("a reader's choice counts when the group has it", () => {
  expect(categoryKeysToAsk('trip')).toEqual([
    'accommodation',
    'transport',
    'food',
    'activities',
    'shopping',
    'fuel',
  ]);
  expect(['fuel', 'other', null].map((key) => askedCategory(key, 'trip'))).toEqual(['fuel', null, null]);
  expect(askedCategory('fuel', 'house')).toBeNull();
});
