import { createRequire } from 'node:module';
import { transformAsync } from '@babel/core';
import { transformWithOxc } from 'vite';
import { defineConfig, type Plugin } from 'vitest/config';

const require = createRequire(import.meta.url);
const web = require.resolve('react-native-web/package.json').replace('package.json', 'dist/index.js');
const styled = require.resolve('uniwind/package.json').replace('package.json', 'dist/module/components/web/index.js');

// Our own code gets Uniwind's className-aware components; libraries get plain react-native-web.
const reactNative: Plugin = {
  name: 'react-native',
  enforce: 'pre',
  load: (id) => (id === '\0empty' ? 'export {}' : undefined),
  // Expo's runtime set-up uses require() on TypeScript files: no test needs it.
  resolveId: (id, importer) =>
    /^\.\/(winter|async-require)/.test(id) && importer?.includes('/node_modules/expo/') ? '\0empty' :
    id === 'react-native' ? (importer?.includes('/node_modules/') ? web : styled) : undefined,
};
// Reanimated's hooks need its Babel plugin, also on the web.
const worklets: Plugin = {
  name: 'worklets',
  enforce: 'pre',
  transform: (code, id) =>
    !id.includes('/node_modules/') && code.includes('react-native-reanimated')
      ? transformAsync(code, {
          filename: id, babelrc: false, configFile: false, sourceMaps: true,
          parserOpts: { plugins: ['typescript', 'jsx'] },
          plugins: ['react-native-worklets/plugin'],
        }).then((r) => r && { code: r.code!, map: r.map })
      : undefined,
};
// @rn-primitives ships JSX in .js and .mjs files.
const jsx: Plugin = {
  name: 'jsx-in-js',
  enforce: 'pre',
  transform: (code, id) =>
    /@rn-primitives\/.*\.m?js$/.test(id) ? transformWithOxc(code, id, { lang: 'jsx', jsx: { runtime: 'automatic' } }) : undefined,
};
const webFirst = ['.web.tsx', '.web.ts', '.web.jsx', '.web.mjs', '.web.js', '.tsx', '.ts', '.jsx', '.mjs', '.js', '.json'];

export default defineConfig({
  test: {
    experimental: { fsModuleCache: true },
    projects: [
      {
        // The browser's side of src/device: phone modules cannot be loaded here.
        resolve: { extensions: webFirst },
        test: { name: 'logic', include: ['{apps,packages}/*/{src,test}/**/*.test.ts'], environment: 'node' },
      },
      {
        plugins: [reactNative, worklets, jsx],
        define: { __DEV__: 'false', 'process.env.EXPO_OS': '"web"' },
        resolve: { alias: { 'expo-router': new URL('apps/clinic/test/expo-router.tsx', import.meta.url).pathname }, extensions: webFirst, mainFields: ['browser', 'module', 'main'] },
        test: {
          name: 'screens',
          include: ['apps/clinic/{src,test}/**/*.test.tsx'],
          environment: 'jsdom',
          globals: true,
          testTimeout: 30000,
          setupFiles: ['apps/clinic/test/setup.ts'],
          server: { deps: { inline: [/@testing-library/, /@rn-primitives/, /lucide/, /react-native/, /uniwind/, /expo/, /@legendapp/] } },
        },
      },
    ],
  },
});
