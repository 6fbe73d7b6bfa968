const config = require('expo/metro-config').getDefaultConfig(__dirname);

// The browser's SQLite.
config.resolver.assetExts.push('wasm');

// Metro remembers the values of EXPO_PUBLIC_ variables: without this, a build would carry the settings of the one before.
config.cacheVersion = JSON.stringify(
  Object.entries(process.env)
    .filter(([name]) => name.startsWith('EXPO_PUBLIC_'))
    .sort(([a], [b]) => a.localeCompare(b)),
);

module.exports = config;
