/**
 * Parts of packages that come with what is used here, and that nothing here calls: they are left out, and read as
 * undefined. Whoever comes to need one takes it off the list.
 */
const everywhere = {
  'kysely/dist/esm': [
    'dialect/mssql',
    'dialect/mysql',
    'dialect/postgres',
    // Hermes refuses its dynamic import().
    'migration/file-migration-provider',
    'plugin/camel-case',
    'plugin/deduplicate-joins',
    'plugin/handle-empty-in-lists',
    'plugin/with-schema',
  ],
  'zod/v4/locales': ['index'],
};

/**
 * Lists are LegendList's, what is pressed is a Pressable, and layers and switches come from the kit. FlatList stays,
 * without what it draws: gestures ask whether something is one. What a browser can do besides, `src/device` asks of it.
 */
const components = [
  'AccessibilityInfo',
  'AppState',
  'Button',
  'CheckBox',
  'Clipboard',
  'ImageBackground',
  'KeyboardAvoidingView',
  'LayoutAnimation',
  'Linking',
  'Modal',
  'Picker',
  'ProgressBar',
  'RefreshControl',
  'SafeAreaView',
  'SectionList',
  'Share',
  'Switch',
  'Touchable',
  'TouchableHighlight',
  'TouchableNativeFeedback',
  'TouchableOpacity',
  'TouchableWithoutFeedback',
  'Vibration',
  'VirtualizedList',
  'VirtualizedSectionList',
];

const inBrowsers = {
  // The database runs in a worker.
  '@journeyapps/wa-sqlite': ['src'],
  '@logtape/logtape/dist': ['inspect'],
  // Files that are kept in step.
  '@powersync/common/lib': ['attachments'],
  // Sign-in with a wallet for cryptocurrencies.
  '@supabase/auth-js/dist/module/lib': ['web3'],
  // Many queries at once, and answers that a server has drawn already.
  '@tanstack/query-core/build/modern': ['hydration', 'queriesObserver', 'streamedQuery'],
  '@tanstack/react-query/build/modern': [
    'HydrationBoundary',
    'useIsFetching',
    'useMutationState',
    'useQueries',
    'useSuspenseQueries',
  ],
  // The answering side, and links over sockets.
  '@trpc/server/dist': ['contentTypeParsers', 'initTRPC', 'parseTRPCMessage', 'resolveResponse'],
  '@trpc/client/dist': ['links/loggerLink', 'wsLink'],
  // Fonts have addresses.
  'expo-asset': ['build'],
  // Pages within web views.
  'expo/src/dom': ['dom-hooks', 'global-events'],
  'expo-modules-core/src': ['LegacyEventEmitter', 'PermissionsHook', 'hooks'],
  // Headers, toolbars, previews and failures: the screens draw their own.
  'expo-router/build': [
    'hooks/useLoaderData',
    'hooks/useSearchParams',
    'layouts/experimental-stack',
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
    'bottom-tabs/views/TabBarIcon',
    'elements/Badge',
    'elements/Button',
    'elements/Header/Header',
    'elements/Header/HeaderBackButton',
    'elements/Header/HeaderButton',
    'elements/Header/HeaderSearchBar',
    'elements/Header/HeaderBackground',
    'elements/Header/HeaderTitle',
    'elements/Label',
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
    'native/createMemoryHistory',
    'native/createStaticNavigation',
    'native/useDocumentTitle',
    'native/useLinkProps',
    'native/useLinkTo',
    'native/useLinking',
    'native/useRoutePath',
    'native/useScrollToTop',
    'native/useThenable',
  ],
  // The tables are PowerSync's, which has a driver of its own. Of `schema` the migrator needs the making of tables.
  'kysely/dist/esm': [
    'dialect/sqlite/sqlite-dialect',
    'dialect/sqlite/sqlite-driver',
    'driver/dummy-driver',
    'operation-node/operation-node-transformer',
    'parser/merge(-into)?-parser',
    'plugin/immediate-value',
    'plugin/parse-json-results',
    'query-builder/merge-(query-builder|result)',
    'schema/(alter|drop|refresh)-[\\w-]+',
    'schema/create-(index|type|view)-builder',
  ],
  // Browsers have animations of their own, and gestures do without it.
  'react-native-reanimated': ['lib', 'src'],
  'react-native-web/dist/exports': components,
  'react-native-web/dist/vendor/react-native': components,
  'uniwind/dist/module': ['components/LayoutDirection', 'components/ScopedVariables', 'hoc', 'hooks/useUniwind'],
  'uniwind/dist/module/components/web': components,
};

const toPattern = (parts) => {
  const paths = Object.entries(parts).flatMap(([folder, names]) => names.map((name) => `${folder}/${name}`));
  // A folder, a file, or a file with the mark of its version.
  return new RegExp(`/node_modules/(${paths.join('|')})([/.]|-[\\w-]{8}\\.)`);
};
const patterns = { everywhere: toPattern(everywhere), web: toPattern(inBrowsers) };

exports.isDeadWeight = (file, platform) =>
  patterns.everywhere.test(file) || (platform === 'web' && patterns.web.test(file));
