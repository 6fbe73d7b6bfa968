const ReactNativeEnvironment = require('@react-native/jest-preset/jest/react-native-env.js');

/** React Native's preset covers `fetch` with a dummy; the simulated device makes real requests with Node's own. */
module.exports = class extends ReactNativeEnvironment {
  async setup() {
    await super.setup();
    this.global.nodeFetch = fetch;
  }
};
