require('tsx/cjs');

/** Unpacks the packaged browser before the journeys' workers all want it at once. */
module.exports = () => {
  process.env.HOVI_BROWSER = require('../../e2e/browser').browserPath();
};
