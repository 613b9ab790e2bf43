/** Who asks: the database role and the token's claims that every row right is judged by. */
export type Caller = {
  role: 'anon' | 'authenticated' | 'service_role';
  claims: Record<string, unknown>;
};

/** One request to one of the services, already identified. */
export type Call = {
  method: string;
  /** What follows the service's prefix, still encoded: `profiles` for `/rest/v1/profiles`. */
  path: string;
  query: URLSearchParams;
  /** Names in lower case. */
  headers: Record<string, string | undefined>;
  body: Buffer;
  caller: Caller;
  /** The address under which the caller reached this server, without a slash at the end. */
  origin: string;
};

/** An object as body leaves as JSON; a text or a buffer as it is. */
export type Answer = {
  status: number;
  /** Names in lower case. */
  headers?: Record<string, string>;
  body?: string | Buffer | object | null;
};

export type Service = (call: Call) => Promise<Answer>;

/** Thrown anywhere below a service to end the request with this answer. */
export class Refusal extends Error {
  constructor(readonly answer: Answer) {
    super(`Refused with ${answer.status}`);
  }
}

/** What a request brings as JSON; an empty object when it brings nothing, undefined when it is no JSON. */
export function readJson(body: Buffer): unknown {
  try {
    return JSON.parse(body.toString() || '{}');
  } catch {
    return undefined;
  }
}

/** The JSON object that a request brings, null when it brings anything else. */
export function readObject(body: Buffer): Record<string, unknown> | null {
  const value = readJson(body);
  return typeof value === 'object' && !Array.isArray(value)
    ? (value as Record<string, unknown> | null)
    : null;
}
