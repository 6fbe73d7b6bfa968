module.exports = {
  presets: ['babel-preset-expo'],
  // Lets `import()` run in Jest.
  env: {test: {plugins: ['@babel/plugin-transform-dynamic-import']}},
};
