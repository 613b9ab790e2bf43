require('tsx/cjs');

/** One backend with the app and one browser for all journeys, which make people of their own. */
module.exports = async () => {
  const { startBackend } = require('../../local/testing');
  const { serveBrowser } = require('../../e2e/browser');
  const [backend, browser] = await Promise.all([
    startBackend({ app: process.env.HOVI_WEB_APP ?? 'dist/web' }),
    serveBrowser(),
  ]);
  globalThis.hoviJourneys = { backend, browser };
  process.env.HOVI_JOURNEYS = JSON.stringify({ backend, browser: browser.wsEndpoint() });
};
