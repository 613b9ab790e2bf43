// The React Native preset puts its own network classes in place, which reach nothing here: keep Node's own
// for `restore-network.js`.
const { TestEnvironment } = require('jest-environment-node');

const NAMES = [
  'fetch',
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

module.exports = class extends TestEnvironment {
  timers = [];

  exportConditions() {
    return ['require', 'react-native'];
  }

  async setup() {
    await super.setup();
    this.global.nodeNetwork = Object.fromEntries(NAMES.map((name) => [name, globalThis[name]]));
    for (const name of ['setTimeout', 'setInterval']) {
      const start = this.global[name];
      this.global[name] = (...args) => {
        const timer = start(...args);
        this.timers.push(timer);
        return timer;
      };
    }
  }

  /** With the tests of a file the app that they ran ends too, and whatever it would do later. */
  async teardown() {
    for (const timer of this.timers) clearTimeout(timer);
    await super.teardown();
  }
};
