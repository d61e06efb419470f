const { getDefaultConfig } = require('expo/metro-config');
const { withUniwindConfig } = require('uniwind/metro');

const config = getDefaultConfig(__dirname);

/** Not read by anything here, but large. Gestures do without the animations in browsers, which have their own. */
const isDeadWeight = (name, { originModulePath }, platform) =>
  (platform === 'web' && name === 'react-native-reanimated') ||
  (/\/locales\/index\.c?js$/.test(name) && /\/node_modules\/zod\//.test(originModulePath));

config.resolver.resolveRequest = (context, name, platform) => {
  if (isDeadWeight(name, context, platform)) return { type: 'empty' };
  // Hermes refuses the dynamic import() in Kysely's file migration provider, which no phone needs.
  if (name.endsWith('/file-migration-provider.js')) return { type: 'empty' };
  // The build made for Metro: it leaves the workers to the copies in public/@powersync.
  if (name === '@powersync/web')
    return context.resolveRequest(
      { ...context, unstable_conditionNames: ['react-native-web', 'import'] },
      name,
      platform,
    );
  return context.resolveRequest(context, name, platform);
};

module.exports = withUniwindConfig(config, {
  cssEntryFile: './global.css',
  dtsFile: './uniwind-types.d.ts',
});
