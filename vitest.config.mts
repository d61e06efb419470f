import { readdirSync, readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { join, relative } from 'node:path';
import { fileURLToPath } from 'node:url';
import { transformAsync } from '@babel/core';
import type { Plugin } from 'vite';
import { defineConfig } from 'vitest/config';
import { PATIENCE_MS } from './tools/patience.mts';

const require = createRequire(import.meta.url);
const plainWeb = require.resolve('react-native-web/package.json').replace('package.json', 'dist/index.js');
const styledWeb = require
  .resolve('uniwind/package.json')
  .replace('package.json', 'dist/module/components/web/index.js');

const EMPTY = '\0empty';

/** Our own code gets components that understand style names; libraries get plain react-native-web. */
const reactNative: Plugin = {
  name: 'react-native',
  enforce: 'pre',
  load: (id) => (id === EMPTY ? 'export {}' : undefined),
  resolveId: (id, importer) => {
    // Expo's runtime set-up uses require() on TypeScript files: no test needs it.
    if (/^\.\/(winter|async-require)/.test(id) && importer?.includes('/node_modules/expo/')) return EMPTY;
    if (id !== 'react-native') return undefined;
    return importer?.includes('/node_modules/') ? plainWeb : styledWeb;
  },
};

/** Reanimated's hooks need its Babel plugin, also on the web. */
const worklets: Plugin = {
  name: 'worklets',
  enforce: 'pre',
  transform: async (code, id) => {
    if (id.includes('/node_modules/') || !code.includes('react-native-reanimated')) return undefined;
    const result = await transformAsync(code, {
      filename: id,
      babelrc: false,
      configFile: false,
      sourceMaps: true,
      parserOpts: { plugins: ['typescript', 'jsx'] },
      plugins: ['react-native-worklets/plugin'],
    });
    return result?.code ? { code: result.code, map: result.map } : undefined;
  },
};

const webFirst = [
  '.web.tsx',
  '.web.ts',
  '.web.jsx',
  '.web.mjs',
  '.web.js',
  '.tsx',
  '.ts',
  '.jsx',
  '.mjs',
  '.js',
  '.json',
];

/** A wait ends before its test does, and says what never came. */
const patient = {
  testTimeout: 3 * PATIENCE_MS,
  hookTimeout: 3 * PATIENCE_MS,
  expect: { poll: { timeout: PATIENCE_MS } },
};

const forAll = ['tools/endStuckTests.mjs', 'tools/waitPatiently.ts'];

const root = fileURLToPath(new URL('.', import.meta.url));
const packageSources = ['apps', 'packages'].flatMap((kind) =>
  readdirSync(join(root, kind)).map((name) => `${kind}/${name}/src`),
);

/**
 * Tests that replace modules, or load them anew, have a process of their own. All others share one with what it has
 * loaded already, which saves most of the time: each must leave it as it was found.
 */
const testsThatReplace = (ending: string) =>
  [...packageSources, 'tools'].flatMap((folder) =>
    readdirSync(join(root, folder), { recursive: true, encoding: 'utf8' })
      .filter((name) => name.endsWith(ending))
      .map((name) => `${folder}/${name}`)
      .filter((path) => /\bvi\.(mock|doMock|resetModules)\(/.test(readFileSync(join(root, path), 'utf8'))),
  );
const isolatedTests = testsThatReplace('.test.ts');
const isolatedScreens = testsThatReplace('.test.tsx');

/** What all tests of screens get instead of modules of the application. */
const testModules: Record<string, string> = {
  'apps/clinic/src/components/layers/useLayers.ts': 'apps/clinic/test/layers.ts',
  'apps/clinic/src/library/data/system.ts': 'apps/clinic/test/system.ts',
};
const replaceModules: Plugin = {
  name: 'test-modules',
  enforce: 'pre',
  load: (id) => {
    const own = testModules[relative(root, id)];
    return own && `export * from ${JSON.stringify(join(root, own))}`;
  },
};

const inWindow = (test: object) => ({
  plugins: [reactNative, worklets, replaceModules],
  define: { __DEV__: 'false', 'process.env.EXPO_OS': '"web"' },
  resolve: {
    // It is CommonJS that requires TypeScript sources, which no test can load.
    alias: {
      'expo-router': fileURLToPath(new URL('apps/clinic/test/expo-router.tsx', import.meta.url)),
      'react-native-svg': fileURLToPath(new URL('apps/clinic/standIns/svg.js', import.meta.url)),
    },
    extensions: webFirst,
    tsconfigPaths: true,
    mainFields: ['browser', 'module', 'main'],
  },
  test: {
    environment: './apps/clinic/test/noWindow.ts',
    globals: true,
    ...patient,
    setupFiles: ['apps/clinic/test/openWindow.ts', ...forAll, 'apps/clinic/test/setup.ts'],
    sequence: { setupFiles: 'list' },
    server: {
      deps: {
        // What keeps a state of its own must be among them: see `openWindow`.
        inline: [/@testing-library/, /lucide/, /react-native/, /uniwind/, /expo/, /@legendapp/, /@tanstack/],
      },
    },
    ...test,
  },
});

const inNode = (test: object) => ({
  define: { __DEV__: 'false' },
  resolve: { extensions: webFirst, tsconfigPaths: true },
  test: { environment: 'node', setupFiles: forAll, ...patient, ...test },
});

export default defineConfig({
  test: {
    experimental: { fsModuleCache: true },
    // The sync client's word for a line that was cut while it closed: it would bury what matters.
    onConsoleLog: (log) => !log.startsWith('Trying to close for the second time'),
    projects: [
      inNode({
        name: 'logic',
        include: ['{apps,packages}/*/src/**/*.test.ts', 'tools/*.test.ts'],
        exclude: isolatedTests,
        isolate: false,
      }),
      inNode({ name: 'logic-isolated', include: isolatedTests }),
      inWindow({
        name: 'screens',
        include: ['apps/clinic/src/**/*.test.tsx'],
        exclude: isolatedScreens,
        isolate: false,
      }),
      inWindow({ name: 'screens-isolated', include: isolatedScreens }),
      inNode({
        name: 'journeys',
        include: ['e2e/**/*.test.ts'],
        isolate: false,
        // What can go wrong in Firefox alone, and on phones, which have no browser.
        exclude: process.env.FIREFOX ? ['e2e/phone/**'] : ['e2e/firefox/**'],
        globalSetup: ['tools/prepareJourneys.mjs'],
        setupFiles: [...forAll, 'e2e/support/closeTestBrowsers.ts'],
        // That of the demonstration clinic: its times are shown whatever the browser's zone is.
        env: { TZ: 'Asia/Damascus' },
        testTimeout: 180_000,
        hookTimeout: 180_000,
        // Each has a server and a browser or two beside it.
        maxWorkers: '60%',
      }),
    ],
  },
});
