/** The walls of ARCHITECTURE.md: imports point one way, and nothing leads back to where it came from. */

const layers = ['app', 'screens', 'records', 'components', 'library', 'device', 'utils'];
/**
 * Goes into the rules below as the start of regular expressions, each with `^` before it, so it
 * has to match paths as they are reported from the root of the repository. It ends without a slash
 * because every pattern adds its own.
 */
const clinic = 'apps/clinic/src';

/**
 * The order of `layers` is the rule: a layer may import those after it, also past several at once.
 * `app` gets no rule, since nothing stands above it. As `slice(1)` moves each index down by one,
 * `index + 1` is the layer's own place in the full list, and the inner slice ends just before it.
 * For `records`, index 1, that gives `(app|screens)`; for `utils`, index 5, all six others.
 */
const oneWay = layers.slice(1).map((layer, index) => ({
  name: `${layer}-imports-no-layer-above`,
  severity: 'error',
  from: { path: `^${clinic}/${layer}/` },
  to: { path: `^${clinic}/(${layers.slice(0, index + 1).join('|')})/` },
}));

/** The rooms of src/records: each may use those after it. */
const rooms = [
  'documents',
  'intakeForms',
  'tasks',
  'appointments',
  'schedules',
  'labs',
  'ledger',
  'payments',
  'treatments',
  'money',
  'services',
  'patients',
  'team',
  'teeth',
];

/**
 * Works as `oneWay` does, within one layer: `tasks` has index 1 here and may not import from
 * `(documents|intakeForms)`, while `teeth`, the last, may import no other room. A folder that
 * isn't in `rooms` gets no rule from this, so `every-room-has-its-place-in-the-order` refuses each
 * import of it. That also holds for a file that lies directly in `records`.
 */
const downTheRooms = rooms.slice(1).map((room, index) => ({
  name: `${room}-imports-no-room-above`,
  severity: 'error',
  from: { path: `^${clinic}/records/${room}/` },
  to: { path: `^${clinic}/records/(${rooms.slice(0, index + 1).join('|')})/` },
}));

/** What draws; every other module of a phone belongs behind a contract in src/device. */
const drawing = [
  'react-native/',
  'react-native-(gesture-handler|keyboard-controller|reanimated|safe-area-context|screens|sortables|svg|web|worklets)/',
  'expo-(font|modules-core|router|status-bar)/',
].join('|');

// An import breaks a rule when it meets all the conditions of both `from` and `to`. `$1` repeats
// what the group in `from.path` has caught: a file in `screens/patients/` may import from
// `screens/patients/` alone among the screens. In the server a circle counts only if none of its
// steps is `type-only`; elsewhere one of types alone counts too. `tsPreCompilationDeps` keeps
// imports of types in the graph, which these rules need to tell them apart. The two rules on the
// demonstration belong together: the first lets `main.ts` and `startServer.ts` through, and the
// second holds them to a dynamic import.
module.exports = {
  forbidden: [
    { name: 'no-circles', severity: 'error', from: { pathNot: '^apps/server/' }, to: { circular: true } },
    {
      name: 'no-circles-in-the-server-but-of-types',
      comment: '`Services` names the type of each service, and most of them are given `Services` themselves.',
      severity: 'error',
      from: { path: '^apps/server/' },
      to: { circular: true, viaOnly: { dependencyTypesNot: ['type-only'] } },
    },
    ...oneWay,
    ...downTheRooms,
    {
      name: 'every-room-has-its-place-in-the-order',
      severity: 'error',
      from: {},
      to: { path: `^${clinic}/records/`, pathNot: `^${clinic}/records/(${rooms.join('|')})/` },
    },
    {
      name: 'no-area-of-screens-imports-another',
      comment: 'What two of them need is a record, a component or a service. The shell and the gallery show them all.',
      severity: 'error',
      from: { path: `^${clinic}/screens/([^/]+)/`, pathNot: `^${clinic}/screens/(shell|gallery)/` },
      to: { path: `^${clinic}/screens/`, pathNot: `^${clinic}/screens/$1/` },
    },
    {
      name: 'only-device-imports-phone-modules',
      severity: 'error',
      from: { path: `^${clinic}/`, pathNot: `^${clinic}/device/` },
      to: {
        path: 'node_modules/(react-native|expo|@react-native|@op-engineering|@powersync/(react-native|web))',
        pathNot: `node_modules/(${drawing})`,
        dependencyTypesNot: ['type-only'],
      },
    },
    {
      name: 'plain-functions-import-no-react',
      comment: 'Rules, queries and writers run in Node.',
      severity: 'error',
      from: { path: `^${clinic}/(screens|records)/.*/(createBuild|submit|save|delete)[^/]*\\.ts$` },
      to: { path: `node_modules/(react|react-native)/|^${clinic}/device/` },
    },
    {
      name: 'sql-helpers-reach-no-device',
      comment: 'Benchmarks build queries in plain Node, where no device service can be loaded.',
      severity: 'error',
      from: { path: `^${clinic}/library/data/dbHelpers\\.ts$` },
      to: { path: `^${clinic}/device/`, reachable: true },
    },
    {
      name: 'application-takes-only-the-types-of-the-server',
      severity: 'error',
      from: { path: '^apps/clinic/', pathNot: '\\.test\\.tsx?$' },
      to: { path: '^apps/server/', dependencyTypesNot: ['type-only'] },
    },
    {
      name: 'server-knows-no-application',
      severity: 'error',
      from: { path: '^(apps/server|packages)/' },
      to: { path: '^apps/clinic/' },
    },
    {
      name: 'only-its-own-start-loads-the-demonstration',
      comment: 'Where clinics work, none of its people and passwords are in the process.',
      severity: 'error',
      from: { path: '^apps/server/src/', pathNot: '^apps/server/src/(demo/|main\\.ts|startServer\\.ts)|\\.test\\.ts$' },
      to: { path: '^apps/server/src/demo/' },
    },
    {
      name: 'the-demonstration-is-loaded-only-once-it-is-wanted',
      severity: 'error',
      from: { path: '^apps/server/src/(main|startServer)\\.ts$' },
      to: { path: '^apps/server/src/demo/', dynamic: false },
    },
    {
      name: 'packages-stand-alone',
      severity: 'error',
      from: { path: '^packages/' },
      to: { path: '^apps/' },
    },
    // Metro alone knows how to give a file as a text.
    { name: 'not-resolvable', severity: 'error', from: {}, to: { couldNotResolve: true, pathNot: '\\?text$' } },
    {
      name: 'no-orphans',
      comment: 'Nobody imports it: is it dead?',
      severity: 'error',
      from: {
        orphan: true,
        pathNot: ['\\.d\\.ts$', '\\.test\\.tsx?$', `^${clinic}/app/`, '(^|/)\\.[^/]+$', 'index\\.web\\.tsx?$'],
      },
      to: {},
    },
  ],
  options: {
    doNotFollow: { path: 'node_modules' },
    tsPreCompilationDeps: 'specify',
    tsConfig: { fileName: 'tsconfig.base.json' },
    enhancedResolveOptions: {
      exportsFields: ['exports'],
      conditionNames: ['types', 'import', 'require', 'node', 'default'],
      extensions: ['.ts', '.tsx', '.js', '.mjs', '.cjs', '.json'],
    },
  },
};
