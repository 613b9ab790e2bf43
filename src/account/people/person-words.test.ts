import { byName, personWords } from './person-words';

test.each([
  [{ name: ' Ada ', username: 'ada' }, ['Perth', null], 'Ada', '@ada · Perth', 'A'],
  [{ name: ' ', username: 'ada' }, [undefined, 'Waiting'], '@ada', 'Waiting', 'A'],
  [{ name: null, username: null }, [], 'Someone on Hovi', '', 'S'],
  [{ name: '🦘 Roo', username: null }, [], '🦘 Roo', '', '🦘'],
])('%j with %j', (person, details, title, caption, initials) => {
  expect(personWords(person, details)).toEqual({ title, caption, initials });
});

test('people without a name stand by their username', () => {
  const names = [{ name: 'cleo' }, { username: 'ben' }, { name: ' Ada' }].sort(byName);
  expect(names).toEqual([{ name: ' Ada' }, { username: 'ben' }, { name: 'cleo' }]);
});
