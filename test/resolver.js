const reactNative = require('@react-native/jest-preset/jest/resolver.js');
const worklets = require('react-native-worklets/jest/resolver.js');

/** Combines the resolvers of React Native and of the worklets, since Jest takes only one. */
module.exports = (request, options) =>
  worklets(request, {
    ...options,
    defaultResolver: (path, rest) => reactNative(path, {...rest, defaultResolver: options.defaultResolver}),
  });
