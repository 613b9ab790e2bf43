// npm run release: brings the hosted backend to this state and builds the browser version. It can be run again.
const { spawnSync } = require('node:child_process');
const fs = require('node:fs');
const path = require('node:path');
const { root, installPackages, buildWebApp } = require('./setup');
const { missingSettings } = require('./release-settings');

const SUPABASE = 'supabase@3.5.0';

const file = path.join(root, 'release.env');
if (fs.existsSync(file)) process.loadEnvFile(file);
const missing = missingSettings();
if (missing.length)
  stop(`release.env lacks ${missing.join(', ')}.\nrelease.env.example says where each comes from.`);

const { EXPO_PUBLIC_BACKEND_URL, EXPO_PUBLIC_WEB_ORIGIN, ANDROID_CERTIFICATE } = process.env;
const project = new URL(EXPO_PUBLIC_BACKEND_URL).host.split('.')[0];
for (const step of ['config push', 'db push', 'secrets set', 'functions deploy --use-api']) supabase(step);

installPackages();
const app = path.join(root, 'dist/release');
buildWebApp(app);
fs.mkdirSync(path.join(app, '.well-known'), { recursive: true });
fs.writeFileSync(path.join(app, '.well-known/assetlinks.json'), JSON.stringify(appLinks()));
console.log(
  `Host dist/release at ${EXPO_PUBLIC_WEB_ORIGIN}; what has no file of its own there is index.html.`,
);

/** Each step shows what it would change and asks first. */
function supabase(step) {
  console.log(`\nsupabase ${step}`);
  const args = ['--yes', SUPABASE, ...step.split(' '), `--remote=${project}`];
  const { status } = spawnSync('npx', args, { cwd: root, stdio: 'inherit' });
  if (status !== 0)
    stop('That failed. Once it is mended, run this again: what is done already stays as it is.');
}

/** With this, Android opens invitations in the app. */
function appLinks() {
  const target = {
    namespace: 'android_app',
    package_name: 'app.hovi',
    sha256_cert_fingerprints: [ANDROID_CERTIFICATE],
  };
  return [{ relation: ['delegate_permission/common.handle_all_urls'], target }];
}

function stop(reason) {
  console.error(reason);
  process.exit(1);
}
