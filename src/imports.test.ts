/*
 * Reads the source files as text and holds their imports to three rules: folders form no circle,
 * features meet only at front modules, and what the ui index offers is imported from there. The
 * patterns see only single-quoted "from" imports that start with @/, so relative ones do not
 * count. Each test gathers its offenders in a list, so a failure names them.
 */
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import path from 'node:path';

/**
 * Files directly in this directory have no separator in their path and so no folder; they are left
 * out, as are tests.
 */
const files = readdirSync(__dirname, { recursive: true, encoding: 'utf8' })
  .filter((file) => /\.tsx?$/.test(file) && !/\.test\.tsx?$/.test(file) && file.includes(path.sep))
  .map((file) => ({
    file,
    folder: file.split(path.sep)[0]!,
    text: readFileSync(path.join(__dirname, file), 'utf8'),
  }));

test('no circle of folders: each can be understood with those below it', () => {
  // For each folder, the folders it imports from, each with one file as an example; a later file
  // replaces an earlier one.
  const uses = new Map<string, Map<string, string>>();
  for (const { file, folder, text } of files) {
    const used = uses.get(folder) ?? new Map<string, string>();
    uses.set(folder, used);
    for (const [, other] of text.matchAll(/from '@\/([\w-]+)/g)) if (other !== folder) used.set(other!, file);
  }
  const lowest = () =>
    [...uses].filter(([, used]) => [...used.keys()].every((other) => !uses.has(other))).map(([name]) => name);
  // Takes away the folders that need none of those left, floor by floor. With a → b → c, first c
  // goes, then b, then a; with a → b → a neither can go, and the loop ends.
  for (let floor = lowest(); floor.length; floor = lowest()) {
    for (const folder of floor) uses.delete(folder);
  }
  // What is left lies on a circle or leads to one.
  const knot = [...uses].flatMap(([folder, used]) =>
    [...used].filter(([other]) => uses.has(other)).map(([other, file]) => `${folder} → ${other}: ${file}`),
  );
  expect(knot).toEqual([]);
});

test('a feature uses another only through a front module: an index, or its parts', () => {
  const isFeature = (folder: string) =>
    !['routes', 'shell', 'core', 'ui', 'money', 'database', 'platform'].includes(folder);
  const isFront = (module: string) =>
    existsSync(path.join(__dirname, module, 'index.ts')) || module.endsWith('/parts');
  const inside = files
    .filter(({ folder }) => isFeature(folder))
    .flatMap(({ file, folder, text }) =>
      [...text.matchAll(/from '@\/(([\w-]+)[^']*)'/g)]
        .filter(([, module, other]) => isFeature(other!) && other !== folder && !isFront(module!))
        .map(([, module]) => `${file}: ${module}`),
    );
  expect(inside).toEqual([]);
});

test('what the design system offers as a whole is taken from @/ui', () => {
  const offered = new Map<string, string[]>();
  const index = readFileSync(path.join(__dirname, 'ui/index.ts'), 'utf8');
  // Keyed by the path an outside file would import from, so a name counts only together with its
  // own module.
  for (const [, names, from] of index.matchAll(/export \{([^}]*)\} from '\.\/([^']+)'/g)) {
    offered.set(`@/ui/${from}`, names!.match(/\w+/g)!);
  }
  const around = files.flatMap(({ file, folder, text }) =>
    folder === 'ui'
      ? []
      : [...text.matchAll(/import (?:type )?\{([^}]*)\} from '(@\/ui\/[^']+)'/g)].flatMap(([, names, from]) =>
          names!
            .match(/\w+/g)!
            .filter((name) => offered.get(from!)?.includes(name))
            .map((name) => `${file}: ${name}`),
        ),
  );
  expect(around).toEqual([]);
});
