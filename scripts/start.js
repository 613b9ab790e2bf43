// npm start: everything set up, the backend and the app running on this machine under one address.
const { spawn } = require('node:child_process');
const { root, webApp, installPackages, buildWebApp } = require('./setup');

installPackages();
buildWebApp();
const server = spawn(
  process.execPath,
  ['--import', 'tsx', 'local/main.ts', '--app', webApp, '--sample', ...process.argv.slice(2)],
  { cwd: root, stdio: 'inherit' },
);
server.on('exit', (code) => process.exit(code ?? 0));
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => server.kill(signal));
