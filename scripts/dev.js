// npm run dev: the backend and the app with live reloading, for whoever works on them.
const { spawn } = require('node:child_process');
const { root, installPackages } = require('./setup');

// Has to come first, since both processes below are started from node_modules.
installPackages();
const options = process.argv.slice(2);
/**
 * Joined by spaces, `--port 4700` and `--port=4700` both give 4700; without either it is 4680. The
 * app's backend address is built from it.
 */
const [, port = '4680'] = /--port[ =](\d+)/.exec(options.join(' ')) ?? [];
const run = (args, env) =>
  spawn(process.execPath, args, { cwd: root, stdio: 'inherit', env: { ...process.env, ...env } });

const parts = [
  run([
    'node_modules/.bin/tsx',
    'watch',
    '--include',
    'supabase/**/*',
    'local/main.ts',
    '--sample',
    ...options,
  ]),
  run(['node_modules/expo/bin/cli', 'start', '--web'], {
    EXPO_PUBLIC_BACKEND_URL: process.env.EXPO_PUBLIC_BACKEND_URL ?? `http://localhost:${port}`,
    EXPO_NO_TELEMETRY: '1',
  }),
];
const stop = () => {
  for (const part of parts) part.kill();
};
// When either process ends, the other is stopped too, so neither runs on alone.
for (const part of parts) part.on('exit', stop);
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, stop);
