import { readdirSync, readFileSync } from 'node:fs';
import path from 'node:path';
import { NOTIFY_EVENTS } from '../../src/core/push-events';
import { RENDERERS } from '../functions/_shared/tell';

jest.mock('../functions/_shared/backend', () => ({}));

test('every notification that the database can ask for has its renderer', () => {
  const migrations = path.join(__dirname, '../migrations');
  const named = readdirSync(migrations).flatMap((file) =>
    [...readFileSync(path.join(migrations, file), 'utf8').matchAll(/'(render[A-Z]\w+)'/g)].map(
      ([, name]) => name!,
    ),
  );
  const nameOf = (event: string) =>
    `render.${event}`.replace(/[._](\w)/g, (_, letter) => letter.toUpperCase());
  expect(Object.keys(RENDERERS).sort()).toEqual([...NOTIFY_EVENTS.map(nameOf), ...named].sort());
});
