require('tsx/cjs');

/** One local backend for all live tests; each test makes people of its own. */
module.exports = async () => {
  if (process.env.HOVI_BACKEND_URL) return;
  const { startBackend } = require('../../local/testing');
  const backend = await startBackend();
  globalThis.hoviBackend = backend;
  process.env.HOVI_BACKEND_URL = backend.url;
  process.env.HOVI_BACKEND_KEY = backend.key;
  process.env.HOVI_BACKEND_SECRET = backend.secret;
};
