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
 * without what it draws: gestures ask whether something is one.
 */
const components = [
  'Button',
  'CheckBox',
  'ImageBackground',
  'Modal',
  'Picker',
  'ProgressBar',
  'SafeAreaView',
  'SectionList',
  'Switch',
  'TouchableHighlight',
  'TouchableNativeFeedback',
  'TouchableOpacity',
  'TouchableWithoutFeedback',
  'VirtualizedList',
  'VirtualizedSectionList',
];

const inBrowsers = {
  // The database runs in a worker.
  '@journeyapps/wa-sqlite': ['src'],
  // The answering side, and links over sockets.
  '@trpc/server/dist': ['resolveResponse', 'initTRPC'],
  '@trpc/client/dist': ['wsLink'],
  // Headers, toolbars and previews: the screens draw their own.
  'expo-router/build': [
    'layouts/stack-utils/toolbar',
    'link/preview/HrefPreview',
    'native-tabs',
    'standard-navigation',
    'views/Sitemap',
    'views/Toast',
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
    'elements/PlatformPressable',
    // What the router has replaced by its own.
    'core/StaticNavigation',
    'core/getPathFromState',
    'core/getStateFromPath',
    'native/Link',
    'native/NavigationContainer',
    'native/ServerContainer',
    'native/createMemoryHistory',
    'native/createStaticNavigation',
    'native/useDocumentTitle',
    'native/useLinkProps',
    'native/useLinkTo',
    'native/useLinking',
    'native/useThenable',
  ],
  // Browsers have animations of their own, and gestures do without it.
  'react-native-reanimated': ['lib', 'src'],
  'react-native-web/dist/exports': components,
  'react-native-web/dist/vendor/react-native': components,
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
