const {createReadStream} = require('node:fs');
const {join} = require('node:path');

const {pdfReaderFiles} = require('./scripts/steps/pdf_reader.cjs');
const {numberLateModulesLast} = require('./scripts/steps/compiled_ahead.cjs');

const OWN_VIEWS = join(__dirname, 'src/platform/runtime/browser_views');
const OWN_SPREAD = join(__dirname, 'src/platform/runtime/browser_spread');

const config = require('expo/metro-config').getDefaultConfig(__dirname);

// The browser's SQLite and its font of emoji.
config.resolver.assetExts.push('wasm', 'woff2');

// In the browser a module runs when one of its names is first used: a start needs far from all that are imported.
config.transformer.getTransformOptions = async (_entries, {platform}) => ({
  transform: {experimentalImportSupport: true, inlineRequires: platform === 'web'},
});

config.serializer.createModuleIdFactory = numberLateModulesLast(config.serializer.createModuleIdFactory);

// The built page has these as files.
const readerFiles = pdfReaderFiles();
config.server.enhanceMiddleware = (serveApp) => (request, response, next) => {
  const file = readerFiles[request.url];
  if (!file) {
    return serveApp(request, response, next);
  }
  response.setHeader('Content-Type', request.url.endsWith('.js') ? 'text/javascript' : 'application/wasm');
  return createReadStream(file).pipe(response);
};

// Metro remembers the values of EXPO_PUBLIC_ variables: without this, a build would get those of the one before.
config.cacheVersion = JSON.stringify(
  Object.entries(process.env)
    .filter(([name]) => name.startsWith('EXPO_PUBLIC_'))
    .sort(([a], [b]) => a.localeCompare(b)),
);

// A page draws thousands of these, and the toolkit's own are heavy. Named with its file, the toolkit's own is meant.
config.resolver.resolveRequest = (context, request, platform) => {
  if (platform === 'web' && request === '@babel/runtime/helpers/objectSpread2') {
    return context.resolveRequest(context, OWN_SPREAD, platform);
  }
  const found = context.resolveRequest(context, request, platform);
  const [, name] =
    /react-native-web.dist.exports.(Pressable|StyleSheet|Text|View).index\.js$/.exec(found.filePath) ?? [];
  return name && !request.endsWith('.js')
    ? context.resolveRequest(context, join(OWN_VIEWS, name.toLowerCase()), platform)
    : found;
};

module.exports = config;
