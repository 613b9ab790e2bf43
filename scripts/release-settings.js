// What a release needs to know. release.env.example lists it, with where each value comes from.
const fs = require('node:fs');
const path = require('node:path');

const root = path.join(__dirname, '..');
const example = path.join(root, 'release.env.example');
const FOR_THE_STORE = '# From here on for the store alone';
const OPTIONAL = '# From here on all may stay empty.';
/** Others are put together with these, so nothing may follow the host. */
const ORIGINS = ['EXPO_PUBLIC_BACKEND_URL', 'EXPO_PUBLIC_WEB_ORIGIN'];

/** What has to be mended in the environment before a release can begin. */
function settingsToMend(forStore = false) {
  const text = fs.readFileSync(example, 'utf8');
  const needed = namesIn(text.split(forStore ? OPTIONAL : FOR_THE_STORE)[0]);
  return namesIn(text).flatMap((name) => {
    const value = process.env[name]?.trim();
    if (!value) return needed.includes(name) ? [`${name} is missing`] : [];
    if (ORIGINS.includes(name) && !isOrigin(value))
      return [`${name} must read like https://app.example.com, with nothing after it`];
    if (name.endsWith('_URL') && !value.startsWith('https://')) return [`${name} must begin with https://`];
    const isLost =
      name === 'ANDROID_KEYSTORE' && path.resolve(root, value).startsWith(path.join(root, 'android/'));
    if (forStore && isLost) return [`${name} must lie outside android/, which each build makes anew`];
    return [];
  });
}

const namesIn = (text) => [...text.matchAll(/^(\w+)=/gm)].map(([, name]) => name);

const isOrigin = (value) =>
  value.startsWith('https://') && URL.canParse(value) && new URL(value).origin === value;

/** An app for a hosted backend finds none of the stand-ins of a local one, so it isn't built with half its settings. */
function checkBuildSettings() {
  if (!process.env.EXPO_PUBLIC_BACKEND_URL?.startsWith('https://')) return;
  const wrong = settingsToMend().filter((problem) => problem.startsWith('EXPO_PUBLIC_'));
  if (wrong.length) throw new Error(`An app for a hosted backend needs more:\n${wrong.join('\n')}`);
}

module.exports = { settingsToMend, checkBuildSettings };
