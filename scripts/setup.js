// What must stand before anything runs. Plain Node without packages, since it installs them.
const { execFileSync } = require('node:child_process');
const { createHash } = require('node:crypto');
const fs = require('node:fs');
const path = require('node:path');
const { cutProgram } = require('./program-parts');

const root = path.join(__dirname, '..');
const webApp = path.join(root, 'dist/web');

/** Installs the packages that the lock file names, unless npm has done so since it last changed. */
function installPackages() {
  const changed = (file) => fs.statSync(path.join(root, file), { throwIfNoEntry: false })?.mtimeMs ?? 0;
  if (changed('node_modules/.package-lock.json') >= changed('package-lock.json')) return;
  console.log('Installing packages …');
  run('npm', ['ci', '--prefer-offline', '--no-audit', '--no-fund', '--loglevel=error']);
}

/** Builds the app for the browser, unless nothing that goes into it has changed. */
function buildWebApp(folder = webApp) {
  const stamp = path.join(folder, '.built');
  const wanted = fingerprint([
    'src',
    'assets',
    'public',
    'app.json',
    'app.config.js',
    'babel.config.js',
    'metro.config.js',
    'package-lock.json',
    'scripts/program-parts.js',
  ]);
  if (readText(stamp) === wanted) return;
  console.log('Building the app for the browser …');
  expo('export', '--platform', 'web', '--output-dir', folder);
  cutProgram(folder);
  fs.writeFileSync(stamp, wanted);
}

/** A hash over the content of files and folders; settings of the environment go into the app too. */
function fingerprint(names) {
  const hash = createHash('sha256');
  for (const [name, value] of Object.entries(process.env).sort()) {
    if (name.startsWith('EXPO_PUBLIC_')) hash.update(`${name}=${value}\n`);
  }
  const add = (file) => {
    const stat = fs.statSync(file, { throwIfNoEntry: false });
    if (!stat) return;
    if (stat.isDirectory()) {
      for (const name of fs.readdirSync(file).sort()) add(path.join(file, name));
    } else if (!/\.test\.tsx?$/.test(file)) {
      hash.update(`${path.relative(root, file)}\n`).update(fs.readFileSync(file));
    }
  };
  for (const name of names) add(path.join(root, name));
  return hash.digest('hex');
}

function expo(...args) {
  run(process.execPath, [path.join(root, 'node_modules/expo/bin/cli'), ...args]);
}

/** Runs a command quietly; what it printed is shown only when it fails. */
function run(command, args) {
  try {
    execFileSync(command, args, {
      cwd: root,
      stdio: 'pipe',
      env: { ...process.env, EXPO_NO_TELEMETRY: '1', CI: '1' },
    });
  } catch (error) {
    process.stderr.write(`${error.stdout ?? ''}${error.stderr ?? ''}`);
    console.error(`\nThis failed: ${path.basename(command)} ${args.join(' ')}`);
    process.exit(1);
  }
}

function readText(file) {
  return fs.existsSync(file) ? fs.readFileSync(file, 'utf8') : null;
}

module.exports = { root, webApp, installPackages, buildWebApp, expo };
