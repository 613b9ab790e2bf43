/** The local backend serves the app itself, so both have one address. */
export const defaultBackendUrl = () => globalThis.location?.origin ?? 'http://localhost:4680';
