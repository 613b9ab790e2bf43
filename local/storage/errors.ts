import type { Answer } from '../http';

/** Nearly every refusal leaves as HTTP 400, with the true status in its body. */
export class StorageFailure extends Error {
  constructor(
    readonly status: number,
    readonly error: string,
    message: string,
  ) {
    super(message);
  }

  get answer(): Answer {
    return {
      status: this.status === 500 ? 500 : 400,
      body: { statusCode: String(this.status), error: this.error, message: this.message },
    };
  }
}

export const objectMissing = () => new StorageFailure(404, 'not_found', 'Object not found');
export const bucketMissing = () => new StorageFailure(404, 'Bucket not found', 'Bucket not found');

/** What the database refused, in the words of the storage service; null for a fault that is nobody's refusal. */
export function failureOf(error: unknown): StorageFailure | null {
  if (error instanceof StorageFailure) return error;
  const { code, message = '' } = error as { code?: string; message?: string };
  if (code === '23505') return new StorageFailure(409, 'Duplicate', 'The resource already exists');
  if (code === '42501') return new StorageFailure(403, 'Unauthorized', message.replace(/ for table.*/, ''));
  if (code?.startsWith('22') || code?.startsWith('23') || code === 'P0001') {
    return new StorageFailure(400, 'invalid_request', message);
  }
  return null;
}
