const ReactNativeEnvironment = require('@react-native/jest-preset/jest/react-native-env');

/** Where the app runs in tests. With the tests of a file it ends too, and whatever it would do later. */
module.exports = class extends ReactNativeEnvironment {
  timers = [];

  async setup() {
    await super.setup();
    for (const name of ['setTimeout', 'setInterval']) {
      const start = this.global[name];
      this.global[name] = (...args) => {
        const timer = start(...args);
        this.timers.push(timer);
        return timer;
      };
    }
  }

  async teardown() {
    for (const timer of this.timers) clearTimeout(timer);
    await super.teardown();
  }
};
