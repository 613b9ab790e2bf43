import {
  addressFromHouse,
  addressToRow,
  EMPTY_ADDRESS,
  formatAddress,
  geocodeQuery,
  hasAddress,
  line1,
} from './address';

const home = {
  unit: '3',
  number: '12',
  street: 'Wattle Street',
  suburb: 'Sampleton',
  state: 'VIC',
  postcode: '3000',
};

test.each([
  [home, '3/12 Wattle Street, Sampleton VIC 3000', '12 Wattle Street, Sampleton VIC 3000, Australia'],
  [
    { ...home, number: '' },
    '3/Wattle Street, Sampleton VIC 3000',
    'Wattle Street, Sampleton VIC 3000, Australia',
  ],
  [{ ...home, number: '', street: '' }, 'Sampleton VIC 3000', 'Sampleton VIC 3000, Australia'],
  [EMPTY_ADDRESS, 'NSW', 'NSW, Australia'],
  [{ ...EMPTY_ADDRESS, state: '' }, '', ''],
])('%j reads %s', (parts, line, query) => {
  expect([formatAddress(parts), geocodeQuery(parts)]).toEqual([line, query]);
});

test('an address survives being stored; blanks and half addresses leave no line behind', () => {
  const row = addressToRow({ ...home, unit: ' ', suburb: ' Sampleton ' });
  expect(row).toMatchObject({ addr_unit: null, addr_suburb: 'Sampleton', addr_state: 'VIC' });
  expect(addressFromHouse(addressToRow(home))).toEqual(home);
  expect(addressFromHouse({})).toEqual(EMPTY_ADDRESS);
  const suburbOnly = { ...EMPTY_ADDRESS, unit: '3', suburb: 'Sampleton' };
  expect([line1(suburbOnly), hasAddress(suburbOnly)]).toEqual(['', false]);
  expect(addressToRow(suburbOnly)).toMatchObject({
    addr_suburb: 'Sampleton',
    addr_state: 'NSW',
    address: null,
  });
});
