import { changeEmailErrorMessage, codeDigits, looksLikeEmail, verifyCodeErrorMessage } from './email-code';

test.each([
  [' Ada@Mail.Example.com ', true],
  ['ada@example', false],
  ['ada lee@example.com', false],
  ['ada@@example.com', false],
  ['ada@example.', false],
])('%j is an address: %s', (text, expected) => {
  expect(looksLikeEmail(text)).toBe(expected);
});

test('a code keeps its digits only', () => {
  expect(codeDigits('12 34-56 78')).toBe('123456');
});

test.each([
  [{ status: 429, message: 'invalid' }, 'a lot of codes', 'Too many tries'],
  [{ message: 'For security purposes, you can only …' }, 'a lot of codes', 'Too many tries'],
  [{ code: 'email_exists', message: 'Already been registered' }, 'another Hovi account', 'couldn’t check'],
  [{ code: 'otp_expired' }, 'couldn’t send', 'wrong or has expired'],
  [{ message: 'Invalid format' }, 'doesn’t look right', 'wrong or has expired'],
  [null, 'couldn’t send', 'couldn’t check'],
])('%j', (error, sending, checking) => {
  expect(changeEmailErrorMessage(error)).toContain(sending);
  expect(verifyCodeErrorMessage(error)).toContain(checking);
});
