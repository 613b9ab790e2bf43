/*
 * Pins down how a failure becomes words for people, mostly through tables whose rows pair an input
 * with the expected result. Five fixtures cover the main kinds: a refusal with a sentence, a
 * refusal in technical text, a lost connection, a gateway's page and a programming error. They run
 * through the alert text, the single sentence and the question whether a retry would be refused
 * again, so one changed pattern in the code under test can fail several tables.
 */
import { errorWords, worded } from './error-words';
import {
  failureWords,
  functionStatus,
  isNetworkError,
  isRefusal,
  problemWords,
  rawDetail,
  WordedError,
} from './problems';

/**
 * HN001 fits the pattern of the backend's own codes, so the message is shown as it stands.
 */
const refused = { message: 'Only an admin can rename the house.', code: 'HN001' };
/**
 * The message starts in lower case and has no full stop, so it doesn't count as a sentence and the
 * fixed line about access replaces it.
 */
const rowRule = { message: 'new row violates row-level security policy for table "expenses"', code: '42501' };
const lost = new TypeError('Failed to fetch');
/**
 * An empty code settles nothing, so the opening html tag has to mark this as a network failure.
 */
const page = { message: '<html><head><title>502 Bad Gateway</title></head></html>', code: '' };
/**
 * Also a TypeError, like the lost connection: the class alone must not count as a network failure.
 */
const bug = new TypeError('x is not a function');

const NO_ACCESS = 'You no longer have access to that.';
/**
 * Written out instead of imported, so a changed wording in the code fails here.
 */
const CONNECTION = 'Check your connection and try again.';

test.each([
  // A refusal tells its reason, in the feature's words or else the backend's.
  [{ error: refused }, refused.message],
  [
    { error: refused, plain: refused.message, nothingChanged: true },
    `${refused.message} Nothing was changed.`,
  ],
  [{ error: refused, plain: 'Ask an admin.' }, 'Ask an admin.'],
  [{ error: new WordedError('Ask an admin.', refused) }, 'Ask an admin.'],
  [{ error: { message: 'You’re no longer on this trip.', code: '42501' } }, 'You’re no longer on this trip.'],
  // Technical text never shows.
  [{ error: rowRule, plain: rowRule.message, nothingChanged: true }, `${NO_ACCESS} Nothing was changed.`],
  [{ error: bug, plain: 'Couldn’t save it.' }, undefined],
  [{ error: bug, nothingChanged: true }, 'It may have been saved. Try again to make sure.'],
  // Nobody knows what became of a request whose answer got lost.
  [{ error: lost, plain: 'Couldn’t save it.' }, CONNECTION],
  [{ error: lost, nothingChanged: true }, `It may have been saved. ${CONNECTION}`],
  [{ error: page, message: ' Not sent. ' }, `Not sent. ${CONNECTION}`],
  [{ error: new WordedError(`Couldn’t leave. ${CONNECTION}`, lost) }, CONNECTION],
])('%j reads %j', (given, message) => {
  // Undefined is a result too: a plain sentence with a generic opening such as "Couldn’t" is
  // dropped, which leaves the alert without a message.
  expect(problemWords(given).message).toBe(message);
});

test.each([
  [refused, refused.message],
  [rowRule, NO_ACCESS],
  [
    {
      code: '23514',
      message: 'new row for relation "houses" violates check constraint "houses_addr_street_check"',
    },
    'That is longer or larger than Hovi can keep.',
  ],
  [lost, `Couldn’t save it. ${CONNECTION}`],
  [page, `Couldn’t save it. ${CONNECTION}`],
  [new WordedError(CONNECTION, lost), `Couldn’t save it. ${CONNECTION}`],
  [new WordedError('Something went wrong.', bug), 'Couldn’t save it. Try again.'],
  [bug, 'Couldn’t save it. Try again.'],
  [undefined, 'Couldn’t save it. Try again.'],
])('in one sentence, %j reads %j', (error, sentence) => {
  // On a lost connection the caller's closing "Try again." is cut off and the line about the
  // connection takes its place.
  expect(failureWords(error, 'Couldn’t save it. Try again.')).toBe(sentence);
});

test('a feature has its own words for the codes of a call, and keeps the answer behind them', async () => {
  const words = errorWords({ '42501': 'That is not yours.' }, 'Couldn’t save it.');
  const error = await worded(Promise.reject(rowRule), words).catch((thrown) => thrown);
  expect(error).toMatchObject({ message: 'That is not yours.', code: '42501' });
  expect(problemWords({ error })).toEqual({
    message: 'That is not yours.',
    details: `${rowRule.message}\n(42501)`,
  });
  // The feature has no words for WX999, so the backend's own sentence comes through.
  expect(words({ ...refused, code: 'WX999' })).toBe(refused.message);
  expect(errorWords({}, 'Couldn’t save it.', 'It may be saved.')(lost)).toBe(
    `It may be saved. ${CONNECTION}`,
  );
});

test.each([
  [refused, true],
  [rowRule, true],
  [{ message: 'duplicate key', code: '23505' }, true],
  [{ message: 'canceling statement due to statement timeout', code: '57014' }, false],
  [{ message: 'JWT expired', code: 'PGRST303' }, false],
  [lost, false],
  [page, false],
  [bug, false],
])('%j would be refused again: %s', (error, again) => {
  // 57014 has the shape of a database code but is not among the lasting ones, so a retry may help.
  expect(isRefusal(error)).toBe(again);
});

test.each([
  [{ name: 'AbortError', code: '23505' }, true],
  [{ code: 'WR001', message: 'failed to fetch' }, false],
  [{ code: '', message: 'TypeError: Failed to fetch' }, true],
  [new TypeError('Load failed'), true],
  [{ code: '57P01', message: 'terminating connection' }, true],
  ['FAILED TO FETCH', true],
  [{ message: 'getaddrinfo ENOTFOUND' }, true],
  [{ message: 'No such house' }, false],
  [null, false],
])('%j is a failure of the network: %s', (error, isNetwork) => {
  // The name decides before the code, and a database code before the message: WR001 stays a
  // refusal despite its text.
  expect(isNetworkError(error)).toBe(isNetwork);
});

test('the technical text stands apart, and only once', () => {
  const duplicate = { message: 'duplicate key', code: '23505', status: 409 };
  expect(problemWords({ error: duplicate }).details).toBe('duplicate key\n(23505 · HTTP 409)');
  expect(problemWords({ message: 'Gone.', error: 'Gone.' })).toEqual({ message: 'Gone.', details: null });
  expect(problemWords({ error: {} })).toEqual({ details: null });
  expect(rawDetail({ status: 503 })).toBe('(HTTP 503)');
  // The number 0 is kept as a code although it is falsy; blank details are dropped.
  expect(rawDetail({ message: 'Odd', hint: 'Look up', details: ' ', code: 0 })).toBe('Odd\nLook up\n(0)');
});

test('the status of a failed function call comes from its answer', () => {
  // The status inside the context wins over the outer one.
  expect(functionStatus({ context: { status: 429 }, status: 500 })).toBe(429);
  expect(functionStatus({ status: '429' })).toBeNull();
});
