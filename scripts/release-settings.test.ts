import { readFileSync } from 'node:fs';

const { settingsToMend } = require('./release-settings');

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

test('addresses are checked before anything is built, and the store’s settings only for the store', () => {
  const saved = process.env;
  process.env = {
    NODE_ENV: 'test',
    EXPO_PUBLIC_BACKEND_URL: 'abc.supabase.co',
    EXPO_PUBLIC_WEB_ORIGIN: 'https://app.example.com/',
    EXPO_PUBLIC_TERMS_URL: 'http://example.com/terms',
    EXPO_PUBLIC_PRIVACY_URL: 'https://example.com/privacy',
    ANDROID_KEYSTORE: './android/app/hovi.keystore',
  };
  const [service, store] = [settingsToMend(), settingsToMend(true)].map((problems: string[]) =>
    problems.join('\n'),
  );
  process.env = saved;
  expect(service).toMatch(/BACKEND_URL must read like .*\n(.*\n)*.*WEB_ORIGIN must read like .*\n/);
  expect(service).toContain('EXPO_PUBLIC_TERMS_URL must begin with https://');
  expect(service).toContain('SMTP_HOST is missing');
  expect(service).not.toMatch(/PRIVACY|ANDROID|READER|INSTAGRAM/);
  expect(store).toContain('ANDROID_KEYSTORE must lie outside android/');
  expect(store).toContain('ANDROID_KEY is missing');
  expect(store).not.toContain('ANDROID_CERTIFICATE');
});
