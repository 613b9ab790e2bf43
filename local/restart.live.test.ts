import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { createClient } from '@supabase/supabase-js';
import { type RunningBackend, startBackend } from './testing';

const clientOf = ({ url, secret }: RunningBackend) =>
  createClient(url, secret, { auth: { persistSession: false, autoRefreshToken: false } });

test('what was answered survives a killed process, and no second one touches the data meanwhile', async () => {
  const folder = await mkdtemp(path.join(tmpdir(), 'hovi-test-'));
  let backend = await startBackend({ folder });
  const { secret } = backend;
  const id = '00000000-0000-4000-8000-000000000001';
  const saved = await clientOf(backend).from('profiles').insert({ id, name: 'Ada', is_placeholder: true });
  expect(saved.error).toBeNull();
  await expect(startBackend({ folder })).rejects.toThrow('did not start');
  await backend.stop('SIGKILL');

  backend = await startBackend({ folder });
  const { data } = await clientOf(backend).from('profiles').select('name').eq('id', id).single();
  expect(data).toEqual({ name: 'Ada' });
  expect(backend.secret).toBe(secret);
  await backend.stop();
  await rm(folder, { recursive: true });
});
