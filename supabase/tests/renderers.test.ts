import { readdirSync, readFileSync } from 'node:fs';
import path from 'node:path';
import * as pushEvents from '../../src/core/push-events';

const migrations = path.join(__dirname, '../migrations');
const sql = readdirSync(migrations)
  .map((file) => readFileSync(path.join(migrations, file), 'utf8'))
  .join('\n');
const named = (pattern: RegExp) => [...new Set([...sql.matchAll(pattern)].map(([, name]) => name!))];

test('whatever the database notes down, it can tell of, and a renderer words it', () => {
  const emitted = named(/(?:emit|tell)\(\s*'([\w.]+)'/g);
  expect(emitted.length).toBeGreaterThan(30);
  expect(emitted.filter((event) => !pushEvents.isNotifyEvent(event))).toEqual([]);
  const known = named(/create function private\.news_of_(\w+)/g);
  expect(emitted.filter((event) => !known.includes(event.replace('.', '_')))).toEqual([]);
  const renderers = [
    ...emitted.map((event) => `render.${event}`.replace(/[._](\w)/g, (_, letter) => letter.toUpperCase())),
    ...named(/"(render[A-Z]\w+)"/g),
  ];
  expect(renderers.filter((name) => !(name in pushEvents))).toEqual([]);
});
