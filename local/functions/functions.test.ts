/*
 * Checks what an import inside an edge function is turned into before Node resolves it, and which
 * jobs a given minute brings.
 */
import { mapImport } from './deno';
import { jobsDue } from './jobs';

test.each([
  ['npm:zod@4', 'zod'],
  ['npm:@scope/kit@2.1.0/cors', '@scope/kit/cors'],
  ['kit', '@scope/kit'],
  ['kit/cors', '@scope/kit/cors'],
  ['app/words.ts', expect.stringMatching(/\/src\/core\/words\.ts$/)],
  ['../_shared/answer.ts', '../_shared/answer.ts'],
  ['node:crypto', 'node:crypto'],
])('an edge function that imports %s gets %s', (asked, given) => {
  // A name without a slash must match whole, so `kit/cors` goes through `kit/`: `cors` is
  // appended, then `npm:/` and the version are cut out.
  const imports = {
    kit: 'npm:@scope/kit@2.1.0',
    'kit/': 'npm:/@scope/kit@2.1.0/',
    'app/': '../../src/core/',
  };
  expect(mapImport(asked, imports)).toEqual(given);
});

test('jobs come round', () => {
  const tuesday = new Date('2026-12-22T03:01:00Z');
  expect(jobsDue(1, tuesday)).toEqual(['deliver', 'announce', 'purge']);
  expect(jobsDue(10, tuesday)).toEqual(['deliver', 'announce', 'mail', 'trash']);
  expect(jobsDue(11, new Date('2026-12-22T22:00:30Z'))).toEqual(['deliver', 'announce', 'remind']);
});
