/*
 * Reads an object and its settings out of a request and holds them against a bucket's limits. Bare
 * bytes and forms end in the same Upload shape, so the limits need not know how it was sent. The
 * type is cut to its plain form on the way, because checkLimits compares it as text. A form or
 * metadata that cannot be read, and a limit that is passed, end as a StorageFailure with a status
 * of its own.
 */
import type { Call } from '../http';
import { StorageFailure } from './errors';

/** What a request brings to be stored. */
export type Upload = {
  content: Buffer;
  type: string;
  cacheControl: string;
  userMetadata: Record<string, unknown> | null;
};

export type Bucket = {
  id: string;
  public: boolean;
  file_size_limit: number | null;
  allowed_mime_types: string[] | null;
};

/** The file of a request: the bare bytes with headers, or a form whose file stands in a field without a name. */
export async function readUpload({ headers, body }: Call): Promise<Upload> {
  const type = headers['content-type'] ?? 'application/octet-stream';
  if (!type.startsWith('multipart/form-data')) {
    const metadata = headers['x-metadata'];
    return {
      content: body,
      type: plainType(type),
      cacheControl: headers['cache-control'] ?? 'no-cache',
      userMetadata: metadata ? readMetadata(Buffer.from(metadata, 'base64').toString()) : null,
    };
  }
  const fields = await readForm(body, type);
  // The file is known by not being text, whatever its field is called; the first such value
  // counts.
  const file = [...fields.values()].find((value) => typeof value !== 'string');
  if (!file) throw new StorageFailure(400, 'invalid_request', 'The form holds no file');
  // A field of 3600 gives max-age=3600; a missing one becomes NaN and, like 0, ends as no-cache.
  const seconds = Number(fields.get('cacheControl'));
  const metadata = fields.get('metadata');
  return {
    content: Buffer.from(await file.arrayBuffer()),
    type: plainType(file.type || 'application/octet-stream'),
    cacheControl: seconds ? `max-age=${seconds}` : 'no-cache',
    userMetadata: typeof metadata === 'string' ? readMetadata(metadata) : null,
  };
}

export function checkLimits({ content, type }: Upload, bucket: Bucket): void {
  if (bucket.file_size_limit !== null && content.length > bucket.file_size_limit) {
    throw new StorageFailure(413, 'Payload too large', 'The object exceeded the maximum allowed size');
  }
  const allowed = bucket.allowed_mime_types;
  const fits = (pattern: string) =>
    pattern === type || (pattern.endsWith('/*') && type.startsWith(pattern.slice(0, -1)));
  // Without a list, or with an empty one, the bucket takes any type.
  if (allowed?.length && !allowed.some(fits)) {
    throw new StorageFailure(415, 'invalid_mime_type', `mime type ${type} is not supported`);
  }
}

async function readForm(body: Buffer, type: string): Promise<Map<string, string | File>> {
  try {
    // The content type goes along uncut, since it holds the boundary that parts the fields.
    const form = await new Response(new Uint8Array(body), { headers: { 'content-type': type } }).formData();
    // Of fields with the same name, the map keeps the last value.
    return new Map(form as unknown as Iterable<[string, string | File]>);
  } catch {
    throw new StorageFailure(400, 'invalid_request', 'The form cannot be read');
  }
}

const plainType = (type: string) => type.split(';')[0]!.trim().toLowerCase();

function readMetadata(text: string): Record<string, unknown> {
  try {
    return JSON.parse(text) as Record<string, unknown>;
  } catch {
    throw new StorageFailure(400, 'invalid_request', 'The metadata is no JSON');
  }
}
