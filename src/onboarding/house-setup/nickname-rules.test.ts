import { abbreviateStreet, cleanNickname, nicknameReady, nicknameSuggestions } from './nickname-rules';

test.each([
  ['  Smith   street ', 'Smith St'],
  ['SMITH STREET', 'SMITH St'],
  ['Smith Rise', 'Smith Rise'],
  ['the esplanade', 'the Esp'],
  ['Street', 'Street'],
  ['King Georges', 'King Georges'],
  ['Old constructor', 'Old constructor'],
  ['', ''],
])('the street %j is called %j', (street, name) => {
  expect(abbreviateStreet(street)).toBe(name);
});

test('names for a house come from its street and suburb', () => {
  expect(nicknameSuggestions({ street: 'Maple Street', suburb: 'Green  Valley' })).toEqual([
    'Maple St House',
    'Green Valley Hovi',
  ]);
  expect(nicknameSuggestions({ street: ' ', suburb: '' })).toEqual([]);
  expect(nicknameSuggestions({ street: 'x'.repeat(90), suburb: '' })).toEqual(['x'.repeat(80)]);
});

test('a nickname is one line and more than blanks', () => {
  expect(cleanNickname('  My \n house ')).toBe('My house ');
  expect([cleanNickname('   '), nicknameReady(' '), nicknameReady(' a')]).toEqual(['', false, true]);
});
