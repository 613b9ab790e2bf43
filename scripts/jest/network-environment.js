// The React Native preset puts its own network classes in place, which reach nothing here: keep Node's own
// for `restore-network.js`.
const AppEnvironment = require('./app-environment');

const NAMES = [
  'Headers',
  'Request',
  'Response',
  'FormData',
  'Blob',
  'File',
  'URL',
  'URLSearchParams',
  'AbortController',
  'AbortSignal',
  'TextEncoder',
  'TextDecoder',
  'crypto',
];

module.exports = class extends AppEnvironment {
  requests = new Set();

  async setup() {
    await super.setup();
    this.global.nodeNetwork = Object.fromEntries(NAMES.map((name) => [name, globalThis[name]]));
    this.global.nodeNetwork.fetch = (...args) => {
      const answer = fetch(...args);
      const end = () => this.requests.delete(answer);
      this.requests.add(answer);
      answer.then(end, end);
      return answer;
    };
  }

  /** What the app sent last without waiting for it is answered before the next file begins. */
  async teardown() {
    await Promise.allSettled(this.requests);
    await super.teardown();
  }
};
