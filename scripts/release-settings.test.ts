import { readFileSync } from 'node:fs';

test('release.env.example lists all that the app and the hosted project are given', () => {
  const names = (file: string, pattern: RegExp) =>
    [...readFileSync(file, 'utf8').matchAll(pattern)].map(([, name]) => name);
  const listed = names('release.env.example', /^(\w+)=/gm);
  const read = [
    ...names('supabase/config.toml', /env\((\w+)\)/g),
    ...names('src/core/settings.ts', /process\.env\.(\w+)/g),
  ];
  expect(listed).toEqual(expect.arrayContaining(read));
});
