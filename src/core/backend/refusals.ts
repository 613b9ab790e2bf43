import { createSignal } from '@/platform/signal';

const refused = createSignal();

/** The backend has refused something: what the phone knows of the house and its people may be out of date. */
export const noteRefusal = refused.raise;
export const onRefusal = refused.listen;
