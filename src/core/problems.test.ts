import { functionStatus, isNetworkError, problemWords, rawDetail } from './problems';

const refused = { message: 'duplicate key', code: '23505', status: 409 };

test.each([
  [{ plain: 'Only an admin can do this.', error: refused }, 'Only an admin can do this.'],
  [{ plain: 'Couldn’t save it.', error: refused }, undefined],
  [{ plain: "couldn't save it.", message: ' Your photo is safe. ' }, 'Your photo is safe.'],
  [{ plain: 'duplicate key', error: refused, nothingChanged: true }, 'Nothing was changed.'],
  [
    { message: 'Not sent.', nothingChanged: true, error: new TypeError('Network request failed') },
    'Not sent. Nothing was changed. Check your connection and try again.',
  ],
])('%j reads %j', (given, message) => {
  expect(problemWords(given).message).toBe(message);
});

test('the technical text stands apart, and only once', () => {
  expect(problemWords({ error: refused }).details).toBe('duplicate key\n(23505 · HTTP 409)');
  expect(problemWords({ message: 'Gone.', error: 'Gone.' })).toEqual({ message: 'Gone.', details: null });
  expect(problemWords({ error: {} })).toEqual({ details: null });
  expect(rawDetail({ status: 503 })).toBe('(HTTP 503)');
  expect(rawDetail({ message: 'Odd', hint: 'Look up', details: ' ', code: 0 })).toBe('Odd\nLook up\n(0)');
});

test.each([
  [{ name: 'AbortError', code: '23505' }, true],
  [{ code: 'WR001', message: 'failed to fetch' }, false],
  [{ code: '', message: 'TypeError: Failed to fetch' }, true],
  ['FAILED TO FETCH', true],
  [{ message: 'getaddrinfo ENOTFOUND' }, true],
  [{ message: 'No such house' }, false],
  [null, false],
])('%j is a failure of the network: %s', (error, isNetwork) => {
  expect(isNetworkError(error)).toBe(isNetwork);
});

test('the status of a failed function call comes from its answer', () => {
  expect(functionStatus({ context: { status: 429 }, status: 500 })).toBe(429);
  expect(functionStatus({ status: '429' })).toBeNull();
});
