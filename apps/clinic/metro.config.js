const { createHash } = require('node:crypto');
const { mkdirSync, readFileSync, writeFileSync } = require('node:fs');
const { join } = require('node:path');
const { getDefaultConfig } = require('expo/metro-config');
const { withUniwindConfig } = require('uniwind/metro');
const { deadWeightOf } = require('./deadWeight');
const { withFirstLoad } = require('./firstLoad');

const config = getDefaultConfig(__dirname);
const SOURCES = join(__dirname, 'src/');
const START = join(SOURCES, 'start.ts');

/** Changes with the database engine, so that tabs which were open before an update go on with their own worker. */
process.env.EXPO_PUBLIC_ENGINE_VERSION = createHash('md5')
  .update(readFileSync(require.resolve('@powersync/web/bundled_worker')))
  .digest('hex');

config.transformer.minifierPath = require.resolve('./minify');
config.transformer.getTransformOptions = async (_entryPoints, { dev }) => ({
  // A module runs when it is first used: a start runs a small part of what it loads. What must happen at each start,
  // such as telling the system of background tasks, is called by startUp.ts, and never left to a module that it
  // imports. While developing, all run at once: what shows an error there copies the styles that it finds.
  transform: { experimentalImportSupport: true, inlineRequires: !dev },
});

/** Which of a package's builds is taken. */
const variantOf = (name) => {
  // The one made for Metro: it leaves the workers to the copies in public/@powersync.
  if (name === '@powersync/web') return { unstable_conditionNames: ['react-native-web', 'import'] };
  // Importers that use `require` would bring a second copy.
  if (/^@(floating|radix)-ui\//.test(name)) return { isESMImport: true };
};

/** Modules that browsers do without, each with the small file in `standIns` that takes its place there. */
const replacedInBrowsers = {
  culori: 'culori',
  'expo-router/_ctx': 'routes',
  'react-native-screens': 'screens',
  'react-native-svg': 'svg',
  tslib: 'tslib',
  './exports/Animated': 'animated',
  '../createLucideIcon.mjs': 'lucide',
  '../../vendor/react-helmet-async/lib': 'helmet',
};

const standIn = (name) => join(__dirname, 'standIns', `${name}.js`);

/** Written into the modules that read them. */
const buildSettings = Object.entries(process.env).filter(([name]) => name.startsWith('EXPO_PUBLIC_'));

// Metro's cache knows nothing of the settings. And it names the sources of web views ("use dom") by their absolute
// paths: another checkout must not use them.
config.cacheVersion = JSON.stringify([__dirname, ...buildSettings.sort()]);

// zxing, which reads barcodes from a browser's camera.
config.resolver.assetExts.push('wasm');
// The fonts for browsers.
config.resolver.assetExts.push('woff2');

/** The same engine within a script: in a web view, phones can load no other files. */
const ENGINE = 'zxing-wasm/reader/zxing_reader.wasm';
const engineScript = join(__dirname, '.expo/zxingEngine.js');
mkdirSync(join(__dirname, '.expo'), { recursive: true });
writeFileSync(engineScript, `export default '${readFileSync(require.resolve(ENGINE), 'base64')}';`);

/** What browsers read of app.json. The rest is for the phones' builds. */
const settingsForBrowsers = join(__dirname, '.expo/app.json');
const { version, android } = require('./app.json').expo;
writeFileSync(settingsForBrowsers, JSON.stringify({ expo: { version, android: { package: android.package } } }));

config.resolver.resolveRequest = (context, name, platform) => {
  if (name === `${ENGINE}?text`) return { type: 'sourceFile', filePath: engineScript };
  if (platform === 'web' && /^(\.\.\/)+app\.json$/.test(name))
    return { type: 'sourceFile', filePath: settingsForBrowsers };
  // exifreader requires Node's modules for when it finds no browser.
  if (name === 'http' || name === 'https') return { type: 'empty' };
  // While developing, the first load may be large, and packages stay as they are.
  if (context.dev && platform === 'web')
    return context.resolveRequest({ ...context, ...variantOf(name) }, name, platform);
  const replacement = platform === 'web' && replacedInBrowsers[name];
  if (replacement) return { type: 'sourceFile', filePath: standIn(replacement) };
  const found = context.resolveRequest({ ...context, ...variantOf(name) }, name, platform);
  const leftOut = deadWeightOf(platform).find(({ pattern }) => pattern.test(found.filePath));
  if (!leftOut) return found;
  if (context.originModulePath.startsWith(SOURCES))
    throw new Error(`${context.originModulePath} uses ${leftOut.part}: take it off the list in deadWeight.js`);
  return { type: 'sourceFile', filePath: leftOut.file };
};

/** Ends a build in which a stand-in takes nobody's place: a package has changed, or is gone. */
const checkStandIns = ({ dependencies, transformOptions: { platform } }) => {
  const replaced = platform === 'web' ? Object.entries(replacedInBrowsers) : [];
  const standIns = [...deadWeightOf(platform), ...replaced.map(([part, name]) => ({ part, file: standIn(name) }))];
  const idle = standIns.filter(({ file }) => !dependencies.has(file)).map(({ part }) => part);
  if (idle.length > 0)
    throw new Error(`Nothing asks any more for what deadWeight.js or metro.config.js replaces: ${idle.join(', ')}`);
};

const { customSerializer } = config.serializer;
const serialize = (entryPoint, preModules, graph, options) => {
  // The small pages that phones show in web views are built by themselves.
  if (entryPoint === START && !graph.transformOptions.dev) checkStandIns(graph);
  return customSerializer(entryPoint, preModules, graph, options);
};
config.serializer.customSerializer = Object.assign(serialize, customSerializer);

module.exports = withUniwindConfig(withFirstLoad(config), {
  cssEntryFile: './global.css',
  dtsFile: './uniwind-types.d.ts',
});
