import { readFileSync } from 'node:fs';

test('release.env.example lists all that the hosted project is given', () => {
  const names = (file: string, pattern: RegExp) =>
    [...readFileSync(file, 'utf8').matchAll(pattern)].map(([, name]) => name);
  const listed = names('release.env.example', /^(\w+)=/gm);
  expect(listed).toEqual(expect.arrayContaining(names('supabase/config.toml', /env\((\w+)\)/g)));
});
