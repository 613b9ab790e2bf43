import { createAuth } from './auth';
import { type Backend, PUBLISHABLE_KEY } from './backend';
import type { Unknown } from './callers';
import { createFunctions } from './functions';
import type { Answer, Service } from './http';
import { createPages } from './pages';
import { createRest } from './rest';
import { createStorage } from './storage';
import { createWebApp } from './web-app';

/** One service of the backend, and how it tells a fault that is found before it is asked. */
export type Mounted = {
  prefix: string;
  service: Service;
  /** Pictures and pages are opened by browsers, which send no key. */
  open?: boolean;
  fault(status: number, code: string, message: string): Answer;
};

/** All services by the beginning of their addresses; the last one takes what no other does. */
export function mountServices(backend: Backend, app: string | undefined): Mounted[] {
  const plain = (status: number, code: string, message: string) => ({ status, body: { code, message } });
  return [
    {
      prefix: '/rest/v1',
      service: createRest(backend),
      fault: (status, code, message) => ({ status, body: { code, message, details: null, hint: null } }),
    },
    {
      prefix: '/auth/v1',
      service: createAuth(backend),
      fault: (status, code, message) => ({
        status: status === 401 ? 403 : status,
        headers: { 'x-supabase-api-version': '2024-01-01' },
        body: { code: status === 401 ? 'bad_jwt' : code, message },
      }),
    },
    {
      prefix: '/storage/v1',
      open: true,
      service: createStorage(backend),
      fault: (status, code, message) => ({
        status: status === 500 ? 500 : 400,
        body: {
          statusCode: `${status === 401 ? 403 : status}`,
          error: status === 401 ? 'Unauthorized' : code,
          message,
        },
      }),
    },
    { prefix: '/functions/v1', service: createFunctions(backend), fault: plain },
    { prefix: '/local', open: true, service: createPages(backend), fault: plain },
    {
      prefix: '',
      open: true,
      service: app
        ? createWebApp(app)
        : async () => ({ status: 404, body: { message: 'No service answers here.' } }),
      fault: plain,
    },
  ];
}

/** The answer to somebody who could not be identified. */
export function refuseUnknown(reason: Unknown, fault: Mounted['fault']): Answer {
  switch (reason) {
    case 'no key':
      return {
        status: 401,
        body: {
          message: 'No API key found in request',
          hint: 'No `apikey` request header or url param was found.',
        },
      };
    case 'wrong key':
      return {
        status: 401,
        body: { message: 'Invalid API key', hint: `The local backend's public key is ${PUBLISHABLE_KEY}.` },
      };
    case 'expired token':
      return fault(401, 'PGRST303', 'JWT expired');
    case 'wrong token':
      return fault(401, 'PGRST301', 'JWT invalid');
  }
}
