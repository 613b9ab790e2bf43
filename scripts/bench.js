// npm run bench: how quick Hovi is, each figure beside what it must be compared with in the same run.
const { spawnSync } = require('node:child_process');
const { root, installPackages, buildWebApp } = require('./setup');

installPackages();
buildWebApp();
let failed = false;
for (const name of ['rest', 'reads', 'start-up']) {
  const { status } = spawnSync(process.execPath, ['--import', 'tsx', `scripts/bench/${name}.ts`], {
    cwd: root,
    stdio: 'inherit',
  });
  failed ||= status !== 0;
}
process.exitCode = failed ? 1 : 0;
