const reactNative = require('@react-native/jest-preset/jest/resolver.js');
const worklets = require('react-native-worklets/jest/resolver.js');

/** Jest takes one resolver, and both React Native and the worklets bring their own. */
module.exports = (request, options) =>
  worklets(request, {
    ...options,
    defaultResolver: (path, rest) => reactNative(path, {...rest, defaultResolver: options.defaultResolver}),
  });
