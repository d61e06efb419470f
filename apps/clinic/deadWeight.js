const { existsSync, mkdirSync, readdirSync, readFileSync, writeFileSync } = require('node:fs');
const { basename, dirname, join } = require('node:path');

/*
 * Parts of packages that come with what is used here, and that nothing here calls. They are left out of what is built;
 * `standIns/leftOut.js` takes their place, and throws when somebody uses it. Whoever comes to need one takes it off the
 * list. The build fails for a part that no package asks for any more.
 *
 * A folder is worth its lines from 5 kB of minified code that all its parts save together, before they are gzipped.
 */
const everywhere = {
  // Hermes refuses the dynamic import() in the last one.
  'kysely/dist/esm': ['dialect/mssql', 'dialect/mysql', 'dialect/postgres', 'migration/file-migration-provider'],
  'zod/v4/locales': ['index'],
};

const inBrowsers = {
  // The database runs in a worker, which has the engine.
  '@journeyapps/wa-sqlite': ['src'],
  // Its own sync of files: `library/files` does that here.
  '@powersync/common/lib': ['attachments'],
  // Several queries in one hook, suspense, and rendering on a server.
  '@tanstack/query-core/build/modern': ['hydration', 'queriesObserver', 'streamedQuery'],
  '@tanstack/react-query/build/modern': [
    'HydrationBoundary',
    'useIsFetching',
    'useMutationState',
    'useQueries',
    'useSuspenseQueries',
  ],
  // The server's side, logs, and WebSockets.
  '@trpc/server/dist': ['initTRPC', 'parseTRPCMessage', 'resolveResponse'],
  '@trpc/client/dist': ['links/loggerLink', 'wsLink'],
  // Browsers load fonts by their URLs.
  'expo-asset': ['build'],
  // Headers, toolbars, previews and failures: the screens draw their own.
  'expo-router/build': [
    'hooks/useLoaderData',
    'hooks/useSearchParams',
    'layouts/stack-utils/toolbar',
    'link/preview/HrefPreview',
    'native-tabs',
    'standard-navigation',
    'views/ErrorBoundary',
    'views/Sitemap',
    'views/Toast',
    'views/useSitemap',
  ],
  'expo-router/build/react-navigation': [
    'bottom-tabs/views/BottomTabItem',
    'elements/Badge',
    'elements/Button',
    'elements/Header/Header',
    'elements/Header/HeaderBackButton',
    'elements/Header/HeaderBackground',
    'elements/Header/HeaderButton',
    'elements/Lazy',
    'elements/PlatformPressable',
    'elements/ResourceSavingView',
    'native-stack/navigators',
    'routers/DrawerRouter',
    // What the router has replaced by its own.
    'core/StaticNavigation',
    'core/getPathFromState',
    'core/getStateFromPath',
    'core/usePreventRemove',
    'native/Link',
    'native/NavigationContainer',
    'native/ServerContainer',
    'native/createStaticNavigation',
    'native/useLinkProps',
    'native/useLinkTo',
    'native/useRoutePath',
    'native/useScrollToTop',
  ],
  // PowerSync makes the tables and has a driver of its own. Of `schema`, the migrator needs the creation of tables.
  'kysely/dist/esm': [
    'dialect/sqlite/sqlite-driver',
    'operation-node/operation-node-transformer',
    'plugin/camel-case',
    'plugin/deduplicate-joins',
    'plugin/handle-empty-in-lists',
    'plugin/parse-json-results',
    'plugin/with-schema',
    'query-builder/merge-query-builder',
    'schema/alter-column-builder',
    'schema/alter-table-builder',
    'schema/create-index-builder',
    'schema/create-view-builder',
    'schema/drop-index-builder',
    'schema/drop-schema-builder',
    'schema/drop-table-builder',
    'schema/drop-view-builder',
    'schema/refresh-materialized-view-builder',
  ],
  // Lists are LegendList's, what is pressed is a Pressable, and layers and switches come from the kit. What a browser
  // can do besides, `src/device` asks of it.
  'react-native-web/dist/exports': [
    'AccessibilityInfo',
    'AppState',
    'Button',
    'CheckBox',
    'Clipboard',
    'FlatList',
    'ImageBackground',
    'KeyboardAvoidingView',
    'LayoutAnimation',
    'Linking',
    'Modal',
    'Picker',
    'ProgressBar',
    'SafeAreaView',
    'SectionList',
    'Share',
    // Called only while developing, when nothing is left out.
    'StyleSheet/validate',
    'Switch',
    'Touchable',
    'TouchableHighlight',
    'TouchableOpacity',
    'TouchableWithoutFeedback',
    'VirtualizedList',
  ],
  'uniwind/dist/module': ['components/LayoutDirection', 'components/ScopedVariables', 'hoc', 'hooks/useUniwind'],
};

const PACKAGES = join(__dirname, '../../node_modules');
const STAND_INS = join(__dirname, '.expo/leftOut');
mkdirSync(STAND_INS, { recursive: true });

/** What may follow a part's name in a path: a slash, or an ending, also behind a hash of eight characters. */
const END = '([/.]|-[\\w-]{8}\\.)';

const exportedBy = (part) => {
  const folder = join(PACKAGES, dirname(part));
  const isPart = new RegExp(`^${basename(part)}${END}`);
  return (existsSync(folder) ? readdirSync(folder, { recursive: true }) : [])
    .filter((file) => isPart.test(file) && /\.m?js$/.test(file))
    .flatMap((file) => [...readFileSync(join(folder, file), 'utf8').matchAll(/^export (?:class|function) (\w+)/gm)])
    .map(([, name]) => name);
};

const makeStandIn = (part) => {
  const file = join(STAND_INS, `${part.replaceAll('/', '-')}.js`);
  const names = [...new Set(exportedBy(part))];
  const call = JSON.stringify(names.length > 0 ? [part, names] : [part]).slice(1, -1);
  writeFileSync(file, `module.exports = require('../../standIns/leftOut')(${call});\n`);
  return { part, file, pattern: new RegExp(`/node_modules/${part}${END}`) };
};

const standInsFor = (list) =>
  Object.entries(list).flatMap(([folder, names]) => names.map((name) => makeStandIn(`${folder}/${name}`)));
const phones = standInsFor(everywhere);
const browsers = [...phones, ...standInsFor(inBrowsers)];

/** What is left out of a platform's builds, each part with the file that takes its place. */
exports.deadWeightOf = (platform) => (platform === 'web' ? browsers : phones);
