const { createHash } = require('node:crypto');
const { readFileSync } = require('node:fs');
const { join } = require('node:path');
const { getDefaultConfig } = require('expo/metro-config');
const { withUniwindConfig } = require('uniwind/metro');

const config = getDefaultConfig(__dirname);

/** Changes with the database engine. Tabs that were open before an update go on with the worker that they know. */
process.env.EXPO_PUBLIC_ENGINE_VERSION = createHash('md5')
  .update(readFileSync(require.resolve('@powersync/web/bundled_worker')))
  .digest('hex');

/** Parts of packages that come with what is used here, and that nothing here calls. */
const deadWeight = [
  /\/kysely\/dist\/esm\/dialect\/(mssql|mysql|postgres)\//,
  // Hermes refuses its dynamic import().
  /\/kysely\/dist\/esm\/migration\/file-migration-provider\.js$/,
  /\/zod\/v4\/locales\/index\.c?js$/,
];
/** Browsers have animations of their own, and gestures do without it. */
const deadWeightOnWeb = [/\/react-native-reanimated\//];

// The engine that reads codes from a browser's camera.
config.resolver.assetExts.push('wasm');

config.resolver.resolveRequest = (context, name, platform) => {
  const isWeb = platform === 'web';
  if (isWeb && name === 'culori') return { type: 'sourceFile', filePath: join(__dirname, 'culori.web.js') };
  const found = context.resolveRequest(
    // The build made for Metro: it leaves the workers to the copies in public/@powersync.
    name === '@powersync/web' ? { ...context, unstable_conditionNames: ['react-native-web', 'import'] } : context,
    name,
    platform,
  );
  const isDead = (part) => part.test(found.filePath);
  return deadWeight.some(isDead) || (isWeb && deadWeightOnWeb.some(isDead)) ? { type: 'empty' } : found;
};

module.exports = withUniwindConfig(config, {
  cssEntryFile: './global.css',
  dtsFile: './uniwind-types.d.ts',
});
