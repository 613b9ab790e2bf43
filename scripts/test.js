// npm test: everything that proves the app, on a fresh clone as on a used one.
// npm test -- <name> …  runs only the steps named.
const { spawn } = require('node:child_process');
const fs = require('node:fs');
const os = require('node:os');
const path = require('node:path');
const { root, webApp, installPackages } = require('./setup');

installPackages();
const bin = (name) => path.join(root, 'node_modules/.bin', name);
const results = path.join(os.tmpdir(), `hovi-tests-${process.pid}.json`);

/** Steps of one stage run side by side. */
const stages = [
  [
    {
      name: 'types',
      run: () =>
        command(bin('expo'), 'customize', 'tsconfig.json').then(() => command(bin('tsc'), '--noEmit')),
    },
    {
      name: 'database',
      run: () => command(process.execPath, '--import', 'tsx', 'local/database-types.ts', '--check'),
    },
    { name: 'lint', run: () => command(bin('biome'), 'ci', '--error-on-warnings', '.') },
    { name: 'browser', run: () => buildWebApp() },
  ],
  [
    { name: 'tests', run: () => jest('--selectProjects', 'rules', 'components', 'live') },
    { name: 'android', run: () => command(bin('expo'), ...ANDROID) },
  ],
  [{ name: 'journeys', run: () => buildWebApp().then(() => jest('--selectProjects', 'journeys', MANY)) }],
];

/** Phones get bytecode, which is as small without the minifier. */
const ANDROID = ['export', '--platform', 'android', '--output-dir', 'dist/android', '--no-minify'];

/** Each journey keeps more than a core busy: its phones, the backend that all share, and itself. */
const MANY = `--maxWorkers=${Math.max(1, Math.min(6, Math.floor(os.availableParallelism() * 0.75)))}`;

const jest = (...options) => command(bin('jest'), ...options, '--json', `--outputFile=${results}`);

/** In a process of its own, beside the others. */
const buildWebApp = () => command(process.execPath, '--eval', "require('./scripts/setup').buildWebApp()");

/** What a command printed, and whether it succeeded. */
function command(file, ...args) {
  return new Promise((resolve, reject) => {
    const env = { ...process.env, EXPO_NO_TELEMETRY: '1', CI: '1', NO_COLOR: '1', HOVI_WEB_APP: webApp };
    const child = spawn(file, args, { cwd: root, env, stdio: ['ignore', 'pipe', 'pipe'] });
    let output = '';
    child.stdout.on('data', (data) => (output += data));
    child.stderr.on('data', (data) => (output += data));
    child.on('error', reject);
    child.on('close', (code) =>
      code === 0 ? resolve(output) : reject(new Error(output || `exit code ${code}`)),
    );
  });
}

async function main() {
  const wanted = process.argv.slice(2);
  let passed = 0;
  let failed = 0;
  for (const stage of stages) {
    await Promise.all(
      stage
        .filter((step) => !wanted.length || wanted.includes(step.name))
        .map(async (step) => {
          const begun = Date.now();
          const error = await step.run().then(
            () => null,
            (reason) => reason,
          );
          const seconds = ((Date.now() - begun) / 1000).toFixed(1);
          console.log(`${error ? 'FAILED' : 'passed'}  ${step.name}  ${seconds} s`);
          if (error) console.log(error.message);
          if (fs.existsSync(results)) {
            const counts = JSON.parse(fs.readFileSync(results, 'utf8'));
            fs.rmSync(results);
            passed += counts.numPassedTests;
            failed += counts.numFailedTests + counts.numRuntimeErrorTestSuites;
            if (error && !counts.numFailedTests && !counts.numRuntimeErrorTestSuites) failed += 1;
          } else if (error) failed += 1;
          else passed += 1;
        }),
    );
  }
  console.log(`${passed} passed, ${failed} failed`);
  process.exitCode = failed ? 1 : 0;
}

main();
