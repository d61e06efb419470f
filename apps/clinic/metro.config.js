const { createHash } = require('node:crypto');
const { mkdirSync, readFileSync, writeFileSync } = require('node:fs');
const { join } = require('node:path');
const { getDefaultConfig } = require('expo/metro-config');
const { withUniwindConfig } = require('uniwind/metro');
const { isDeadWeight } = require('./deadWeight');
const { withFirstLoad } = require('./firstLoad');

const config = getDefaultConfig(__dirname);

/** Changes with the database engine. Tabs that were open before an update go on with the worker that they know. */
process.env.EXPO_PUBLIC_ENGINE_VERSION = createHash('md5')
  .update(readFileSync(require.resolve('@powersync/web/bundled_worker')))
  .digest('hex');

config.transformer.minifierPath = require.resolve('./minify');
config.transformer.getTransformOptions = async () => ({
  // A module runs when it is first used: a start runs a small part of what it loads. What must happen at each start, such
  // as telling the system of background tasks, is called by startUp.ts, and never left to a module that it imports.
  transform: { experimentalImportSupport: true, inlineRequires: true },
});

/** Which of a package's builds is taken. */
const variantOf = (name) => {
  // The one made for Metro: it leaves the workers to the copies in public/@powersync.
  if (name === '@powersync/web') return { unstable_conditionNames: ['react-native-web', 'import'] };
  // Some importers would bring a second copy.
  if (/^@(floating|radix)-ui\//.test(name)) return { isESMImport: true };
};

/** Modules that browsers do without, each with the small file in `standIns` that takes its place there. */
const replacedInBrowsers = {
  culori: 'culori',
  'react-native-screens': 'screens',
  'react-native-svg': 'svg',
  tslib: 'tslib',
  './exports/Animated': 'animated',
  '../createLucideIcon.mjs': 'lucide',
  '../../vendor/react-helmet-async/lib': 'helmet',
};

// What is kept of a component for web views names its file by the whole path: another checkout must not find it.
config.cacheVersion = __dirname;

// The engine that reads codes from a browser's camera.
config.resolver.assetExts.push('wasm');

/** The same engine within a script: in a web view, phones can load no other files. */
const ENGINE = 'zxing-wasm/reader/zxing_reader.wasm';
const engineScript = join(__dirname, '.expo/zxingEngine.js');
mkdirSync(join(__dirname, '.expo'), { recursive: true });
writeFileSync(engineScript, `export default '${readFileSync(require.resolve(ENGINE), 'base64')}';`);

config.resolver.resolveRequest = (context, name, platform) => {
  if (name === `${ENGINE}?text`) return { type: 'sourceFile', filePath: engineScript };
  // The reader of photos' notes asks for Node's modules where it finds no browser.
  if (name === 'http' || name === 'https') return { type: 'empty' };
  // Who develops waits for no first load, and finds packages as they are.
  if (context.dev && platform === 'web')
    return context.resolveRequest({ ...context, ...variantOf(name) }, name, platform);
  const replacement = platform === 'web' && replacedInBrowsers[name];
  if (replacement) return { type: 'sourceFile', filePath: join(__dirname, 'standIns', `${replacement}.js`) };
  const found = context.resolveRequest({ ...context, ...variantOf(name) }, name, platform);
  return isDeadWeight(found.filePath, platform) ? { type: 'empty' } : found;
};

module.exports = withUniwindConfig(withFirstLoad(config), {
  cssEntryFile: './global.css',
  dtsFile: './uniwind-types.d.ts',
});
