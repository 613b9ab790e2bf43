require('tsx/cjs');

/** One backend for all live tests, which make people of their own: a local one, or that of the environment. */
module.exports = async () => {
  if (process.env.HOVI_BACKEND_URL) process.env.HOVI_BACKEND_APART = 'yes';
  else {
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
