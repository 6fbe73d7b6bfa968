const ReactNativeEnvironment = require('@react-native/jest-preset/jest/react-native-env.js');

/**
 * React Native's preset replaces `fetch` by a dummy. The simulated device needs Node's own, for real requests.
 *
 * The app never ends by itself: it repeats what has failed, for as long as the device is on. So the timers that a test
 * file leaves behind are cleared with it. Jest could not exit, or would keep all that they can reach in memory.
 */
module.exports = class extends ReactNativeEnvironment {
  timers = [];

  async setup() {
    await super.setup();
    this.global.nodeFetch = fetch;
    for (const name of ['setTimeout', 'setInterval']) {
      const start = this.global[name];
      const startNoted = (...args) => {
        const timer = start(...args);
        // Node holds a timer for as long as it runs.
        this.timers.push(new WeakRef(timer));
        return timer;
      };
      this.global[name] = Object.assign(startNoted, start);
    }
  }

  async teardown() {
    this.timers.forEach((timer) => clearTimeout(timer.deref()));
    await super.teardown();
  }
};
