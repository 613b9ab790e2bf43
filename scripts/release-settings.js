// What a release needs to know. release.env.example lists it, with where each value comes from.
const fs = require('node:fs');
const path = require('node:path');

const example = path.join(__dirname, '../release.env.example');
const OPTIONAL = '# From here on all may stay empty.';

/** The names of settings that the environment lacks, of all that a release can't do without. */
function missingSettings() {
  const [needed] = fs.readFileSync(example, 'utf8').split(OPTIONAL);
  return [...needed.matchAll(/^(\w+)=/gm)]
    .map(([, name]) => name)
    .filter((name) => !process.env[name]?.trim());
}

/** An app for a hosted backend finds none of the stand-ins of a local one, so it isn't built with half its settings. */
function checkBuildSettings() {
  if (!process.env.EXPO_PUBLIC_BACKEND_URL?.startsWith('https://')) return;
  const missing = missingSettings().filter((name) => name.startsWith('EXPO_PUBLIC_'));
  if (missing.length) throw new Error(`An app for a hosted backend also needs: ${missing.join(', ')}`);
}

module.exports = { missingSettings, checkBuildSettings };
