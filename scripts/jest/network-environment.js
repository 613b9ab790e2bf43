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
  exportConditions() {
    return ['require', 'react-native'];
  }

  async setup() {
    await super.setup();
    this.global.nodeNetwork = Object.fromEntries(NAMES.map((name) => [name, globalThis[name]]));
  }
};
