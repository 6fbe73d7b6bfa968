const USUAL = {presets: ['babel-preset-expo']};

// The preset's own plugin for worklets adds the source text of each, which only a phone's second thread reads.
const FOR_BROWSER = {
  presets: [['babel-preset-expo', {worklets: false, reanimated: false}]],
  plugins: [['react-native-worklets/plugin', {omitNativeOnlyData: true}]],
  // Whoever takes one view from the toolkit's list of all must not run the others.
  overrides: [
    {
      test: /react-native-web.dist.index\.js$/,
      plugins: [['@babel/plugin-transform-modules-commonjs', {lazy: () => true}]],
    },
  ],
};

module.exports = (api) => ({
  ...(api.caller((caller) => caller?.platform === 'web') ? FOR_BROWSER : USUAL),
  // Lets `import()` run in Jest.
  env: {test: {plugins: ['@babel/plugin-transform-dynamic-import']}},
});
