// Stops the journeys' backend and closes their browser, side by side.
module.exports = async () => {
  const { backend, browser } = globalThis.hoviJourneys;
  await Promise.all([backend.stop(), browser.close()]);
};
