const ReactNativeEnvironment = require('@react-native/jest-preset/jest/react-native-env.js');

/** React Native's preset replaces `fetch` by a dummy. The simulated device needs Node's own, for real requests. */
module.exports = class extends ReactNativeEnvironment {
  async setup() {
    await super.setup();
    this.global.nodeFetch = fetch;
  }
};
