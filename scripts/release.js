// npm run release: builds the browser version and brings the hosted backend to the same state.
// npm run release -- android: builds the app for the store.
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

installPackages();
if (process.argv[2] === 'android') buildAndroidApp();
else releaseService();

/** Can be run again, also after a step has failed: what is done already stays as it is. */
function releaseService() {
  const { EXPO_PUBLIC_BACKEND_URL, EXPO_PUBLIC_WEB_ORIGIN } = process.env;
  const app = path.join(root, 'dist/release');
  buildWebApp(app);
  fs.mkdirSync(path.join(app, '.well-known'), { recursive: true });
  fs.writeFileSync(path.join(app, '.well-known/assetlinks.json'), JSON.stringify(appLinks()));

  const project = new URL(EXPO_PUBLIC_BACKEND_URL).host.split('.')[0];
  // Each shows what it would change and asks first.
  for (const step of ['config push', 'db push', 'secrets set', 'functions deploy --use-api']) {
    run('npx', ['--yes', SUPABASE, ...step.split(' '), `--remote=${project}`]);
  }
  console.log(
    `Host dist/release at ${EXPO_PUBLIC_WEB_ORIGIN}; what has no file of its own there is index.html.`,
  );
}

/** With this, Android opens invitations in the app. */
function appLinks() {
  const target = {
    namespace: 'android_app',
    package_name: 'app.hovi',
    sha256_cert_fingerprints: [process.env.ANDROID_CERTIFICATE],
  };
  return [{ relation: ['delegate_permission/common.handle_all_urls'], target }];
}

function buildAndroidApp() {
  const { ANDROID_KEYSTORE, ANDROID_KEYSTORE_PASSWORD, ANDROID_KEY, ANDROID_KEY_PASSWORD } = process.env;
  // Anew each time: the settings are written into it.
  run('npx', [
    'expo',
    'prebuild',
    '--platform',
    'android',
    '--clean',
    '--template',
    'expo-template-bare-minimum@56',
  ]);
  const signing = {
    'store.file': path.resolve(root, ANDROID_KEYSTORE),
    'store.password': ANDROID_KEYSTORE_PASSWORD,
    'key.alias': ANDROID_KEY,
    'key.password': ANDROID_KEY_PASSWORD,
  };
  for (const [name, value] of Object.entries(signing)) {
    process.env[`ORG_GRADLE_PROJECT_android.injected.signing.${name}`] = value;
  }
  run('./gradlew', ['bundleRelease'], 'android');
  console.log('android/app/build/outputs/bundle/release/app-release.aab is for the store.');
}

function run(command, args, folder = '') {
  console.log(`\n${command} ${args.join(' ')}`);
  const { status } = spawnSync(command, args, { cwd: path.join(root, folder), stdio: 'inherit' });
  if (status !== 0) stop('That failed. Once it is mended, run this again.');
}

function stop(reason) {
  console.error(reason);
  process.exit(1);
}
