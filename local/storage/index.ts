import { createHash, randomUUID } from 'node:crypto';
import { mkdir, readFile, rm, writeFile } from 'node:fs/promises';
import path from 'node:path';
import type { Backend } from '../backend';
import { type Answer, type Call, readObject, type Service } from '../http';
import { readToken, signToken } from '../tokens';
import { bucketMissing, failureOf, objectMissing, StorageFailure } from './errors';
import { listFolder } from './listing';
import { type Bucket, checkLimits, readUpload } from './uploads';

/** A file's place: its bucket, and its name there. */
type Place = { bucket: string; name: string };
type ObjectRow = {
  id: string;
  name: string;
  version: string;
  metadata: { size: number; mimetype: string; cacheControl: string; eTag: string };
  updated_at: Date;
};

const NAME = /^[\w/!\-.*'() &$@=;:+,?]{1,1024}$/;
const MISSING = 'Either the object does not exist or you do not have access to it';

/** The hosted service's file storage; who may do what is up to the row policies of `storage.objects`. */
export function createStorage(backend: Backend): Service {
  const { db, asCaller } = backend;
  const folder = path.join(backend.folder, 'storage');
  /** Files lie under a random name: nothing that a caller sends ever becomes a path. */
  const fileOf = (version: string) => path.join(folder, version);
  const signingKey = `${backend.secrets.jwt}/storage`;

  async function findBucket(id: string): Promise<Bucket> {
    const { rows } = await db.query<Bucket>('select * from storage.buckets where id = $1', [id]);
    if (!rows[0]) throw bucketMissing();
    return rows[0];
  }

  async function upload(call: Call, { bucket, name }: Place): Promise<object> {
    if (!NAME.test(name) || name.endsWith('/'))
      throw new StorageFailure(400, 'InvalidKey', `Invalid key: ${name}`);
    const file = await readUpload(call);
    checkLimits(file, await findBucket(bucket));
    const now = new Date().toISOString();
    const metadata = {
      eTag: `"${createHash('md5').update(file.content).digest('hex')}"`,
      size: file.content.length,
      mimetype: file.type,
      cacheControl: file.cacheControl,
      lastModified: now,
      contentLength: file.content.length,
      httpStatusCode: 200,
    };
    const version = randomUUID();
    const owner = typeof call.caller.claims.sub === 'string' ? call.caller.claims.sub : null;
    const values = [bucket, name, owner, metadata, file.userMetadata, version];
    await mkdir(folder, { recursive: true });
    await writeFile(fileOf(version), file.content);
    try {
      const replaces = call.method === 'PUT' || call.headers['x-upsert'] === 'true';
      const { id, replaced } = await asCaller(call, async (tx) => {
        const earlier = replaces
          ? await tx.query<ObjectRow>(
              'select id, version from storage.objects where bucket_id = $1 and name = $2',
              [bucket, name],
            )
          : null;
        const existing = earlier?.rows[0];
        if (call.method === 'PUT' && !existing) throw objectMissing();
        const newId = existing?.id ?? randomUUID();
        await tx.query(
          `insert into storage.objects (bucket_id, name, owner, owner_id, metadata, user_metadata, version, id)
           values ($1, $2, $3::uuid, $3, $4, $5, $6, $7)
           ${
             replaces
               ? `on conflict (bucket_id, name) do update set owner = excluded.owner, owner_id = excluded.owner_id,
                    metadata = excluded.metadata, user_metadata = excluded.user_metadata,
                    version = excluded.version, updated_at = now()`
               : ''
           }`,
          [...values, newId],
        );
        return { id: newId, replaced: existing?.version };
      });
      if (replaced) await rm(fileOf(replaced), { force: true });
      return { Id: id, Key: `${bucket}/${name}` };
    } catch (error) {
      await rm(fileOf(version), { force: true });
      throw error;
    }
  }

  async function remove(call: Call, bucket: string): Promise<object[]> {
    const names = textsOf(needObject(call.body), 'prefixes');
    const removed = await asCaller(call, async (tx) => {
      const { rows } = await tx.query<ObjectRow>(
        'delete from storage.objects where bucket_id = $1 and name = any ($2::text[]) returning *',
        [bucket, names],
      );
      return rows;
    });
    await Promise.all(removed.map((row) => rm(fileOf(row.version), { force: true })));
    return removed;
  }

  /** The files among these that the caller may read. */
  async function findReadable(call: Call, bucket: string, names: string[]): Promise<ObjectRow[]> {
    return asCaller(call, async (tx) => {
      const { rows } = await tx.query<ObjectRow>(
        'select * from storage.objects where bucket_id = $1 and name = any ($2::text[])',
        [bucket, names],
      );
      return rows;
    });
  }

  async function sign(call: Call, { bucket, name }: Place): Promise<object> {
    const input = needObject(call.body);
    const { expiresIn } = input;
    if (!Number.isInteger(expiresIn) || (expiresIn as number) < 1) {
      throw new StorageFailure(400, 'invalid_request', 'body/expiresIn must be >= 1');
    }
    const now = Math.floor(Date.now() / 1000);
    const address = (file: string) => {
      const url = `${bucket}/${file}`;
      const token = signToken({ url, iat: now, exp: now + (expiresIn as number) }, signingKey);
      return `/object/sign/${url}?token=${token}`;
    };
    if (name) {
      if (!(await findReadable(call, bucket, [name])).length) throw objectMissing();
      return { signedURL: address(name) };
    }
    const wanted = textsOf(input, 'paths');
    const readable = new Set((await findReadable(call, bucket, wanted)).map((row) => row.name));
    return wanted.map((file) =>
      readable.has(file)
        ? { path: file, error: null, signedURL: address(file) }
        : { path: file, error: MISSING, signedURL: null },
    );
  }

  /** Public and signed addresses need no right of the caller's own. */
  async function readOpen({ bucket, name }: Place): Promise<Answer> {
    const { rows } = await db.query<ObjectRow>(
      'select * from storage.objects where bucket_id = $1 and name = $2',
      [bucket, name],
    );
    return deliver(rows[0]);
  }

  async function readPublic(place: Place): Promise<Answer> {
    if (!(await findBucket(place.bucket)).public) throw bucketMissing();
    return readOpen(place);
  }

  async function readSigned({ query }: Call, place: Place): Promise<Answer> {
    const claims = readToken(query.get('token') ?? '', signingKey);
    if (!claims || claims.url !== `${place.bucket}/${place.name}`) {
      throw new StorageFailure(400, 'InvalidJWT', 'invalid signature');
    }
    if ((claims.exp ?? 0) * 1000 <= Date.now()) throw new StorageFailure(400, 'InvalidJWT', 'jwt expired');
    return readOpen(place);
  }

  async function deliver(row: ObjectRow | undefined): Promise<Answer> {
    const body = row && (await readFile(fileOf(row.version)).catch(() => null));
    if (!row || !body) throw objectMissing();
    return {
      status: 200,
      headers: {
        'content-type': row.metadata.mimetype,
        'cache-control': row.metadata.cacheControl,
        etag: row.metadata.eTag,
        'last-modified': row.updated_at.toUTCString(),
        'x-content-type-options': 'nosniff',
      },
      body,
    };
  }

  async function answer(call: Call): Promise<Answer> {
    const [service, ...rest] = call.path.split('/').map(decodeURIComponent);
    const place = (parts: string[]): Place => ({ bucket: parts[0] ?? '', name: parts.slice(1).join('/') });
    const [kind, ...inner] = rest;
    const ok = (body: object): Answer => ({ status: 200, body });
    if (service === 'object' && kind) {
      switch (`${call.method} ${kind}`) {
        case 'POST sign':
          return ok(await sign(call, place(inner)));
        case 'POST list':
          return ok(await listFolder(backend, call, inner[0] ?? '', needObject(call.body)));
        case 'GET sign':
        case 'HEAD sign':
          return readSigned(call, place(inner));
        case 'GET public':
        case 'HEAD public':
          return readPublic(place(inner));
      }
      switch (call.method) {
        case 'POST':
        case 'PUT':
          return ok(await upload(call, place(rest)));
        case 'DELETE':
          return ok(await remove(call, kind));
        case 'GET':
        case 'HEAD': {
          const { bucket, name } = place(kind === 'authenticated' ? inner : rest);
          return deliver((await findReadable(call, bucket, [name]))[0]);
        }
      }
    }
    throw new StorageFailure(404, 'not_found', `The local backend has no ${call.method} ${call.path}`);
  }

  return (call) =>
    answer(call).catch((error) => {
      const failure = failureOf(error);
      if (failure) return failure.answer;
      throw error;
    });
}

function needObject(body: Buffer): Record<string, unknown> {
  const value = readObject(body);
  if (!value) throw new StorageFailure(400, 'invalid_request', 'body must be an object');
  return value;
}

function textsOf(input: Record<string, unknown>, key: string): string[] {
  const value = input[key];
  if (Array.isArray(value) && value.every((item) => typeof item === 'string')) return value;
  throw new StorageFailure(400, 'invalid_request', `body/${key} must be an array of texts`);
}
