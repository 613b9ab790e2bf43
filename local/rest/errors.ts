import { type Answer, type Caller, Refusal } from '../http';

type Details = string | object | null;

/** A refusal in the REST interface's own shape. */
export function refuse(
  status: number,
  code: string,
  message: string,
  details: Details = null,
  hint: string | null = null,
): Refusal {
  return new Refusal({ status, body: { code, message, details, hint } });
}

type DatabaseFault = { code: string; message: string; detail?: string; hint?: string };

export const isDatabaseFault = (error: unknown): error is DatabaseFault =>
  error instanceof Error && /^[0-9A-Z]{5}$/.test((error as { code?: unknown }).code as string);

/** The answer to a fault that the database raised while it ran the request. */
export function answerFault({ code, message, detail, hint }: DatabaseFault, role: Caller['role']): Answer {
  if (code === 'PGRST') return chosenAnswer(message, detail);
  const status = statusOf(code, message, role);
  return {
    status,
    headers: status === 401 ? { 'www-authenticate': 'Bearer' } : undefined,
    body: { code, message, details: detail ?? null, hint: hint ?? null },
  };
}

/** Statuses by the longest beginning of the code that is listed; what is not listed is the caller's fault. */
const STATUSES: Record<string, number> = {
  '08': 503,
  '09': 500,
  '0L': 403,
  '0P': 403,
  '21': 500,
  '23503': 409,
  '23505': 409,
  '25': 500,
  '25006': 405,
  '28': 403,
  '2D': 500,
  '38': 500,
  '39': 500,
  '3B': 500,
  '40': 500,
  '42501': 403,
  '42883': 404,
  '42P01': 404,
  '42P17': 500,
  '53': 503,
  '53400': 500,
  '54': 500,
  '55': 500,
  '57': 500,
  '57P01': 503,
  '58': 500,
  F0: 500,
  HV: 500,
  P0: 500,
  P0001: 400,
  XX: 500,
};

function statusOf(code: string, message: string, role: Caller['role']): number {
  if (code === '42501' && role === 'anon') return 401;
  if (code === '21000' && message.endsWith('requires a WHERE clause')) return 400;
  if (code.startsWith('PT')) return Number(code.slice(2)) || 500;
  return STATUSES[code] ?? STATUSES[code.slice(0, 2)] ?? 400;
}

/** A function that raises `PGRST` words its answer itself, as JSON in message and detail. */
function chosenAnswer(message: string, detail: string | undefined): Answer {
  try {
    const { code, message: text, details = null, hint = null } = JSON.parse(message);
    const { status, headers } = JSON.parse(detail ?? '');
    return { status, headers, body: { code, message: text, details, hint } };
  } catch {
    return refuse(500, 'PGRST121', 'Could not parse JSON in the "RAISE SQLSTATE \'PGRST\'" error').answer;
  }
}
