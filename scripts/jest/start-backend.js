require('tsx/cjs');

/** One local backend for all live tests; each test makes people of its own. */
module.exports = async () => {
  if (!process.env.HOVI_BACKEND_URL) {
    const { startBackend } = require('../../local/testing');
    const backend = await startBackend();
    globalThis.hoviBackend = backend;
    process.env.HOVI_BACKEND_URL = backend.url;
    process.env.HOVI_BACKEND_KEY = backend.key;
    process.env.HOVI_BACKEND_SECRET = backend.secret;
  }
  // Where the app's own client looks for its backend.
  process.env.EXPO_PUBLIC_BACKEND_URL = process.env.HOVI_BACKEND_URL;
  process.env.EXPO_PUBLIC_BACKEND_KEY = process.env.HOVI_BACKEND_KEY;
};
