const { createHash } = require('node:crypto');
const { basename, dirname, join } = require('node:path');

const paths = [dirname(require.resolve('expo/package.json'))];
const { Chunk } = require(require.resolve('@expo/metro-config/build/serializer/serializeChunks', { paths }));

/*
 * The scripts that every start on the web waits for, which a journey keeps below `FIRST_LOAD_LIMIT`. `npm run bench`
 * tells whose they are. What the first screen doesn't draw is imported later (`lazyPart`), and `deadWeight.js` leaves
 * out what nobody calls. The router asks for every layout at its start: one that belongs to no first screen is a
 * `lazyPart`, too.
 */

/** The routes that a start with somebody signed in draws until the first patients are on screen. */
const ROUTES = /\/clinic\/src\/app\/(.+\/)?(_layout|patients\/index)\.tsx$/;
/** What such a start always imports, too, although by `import()`. Only some screens measure the database. */
const SERVICES = /\/clinic\/src\/library\/(data\/(?!databaseUsage)|flags\/)|\/@powersync\/kysely-driver\//;

const START = join(__dirname, 'src/start.ts');
const SHARED = '/__common.js';
const RUN = /^__r\(/m;

const fail = (reason) => {
  throw new Error(`firstLoad.js no longer fits what Metro makes: ${reason}`);
};

// Metro makes a file of every screen, and one more of all that two of them share: each start would wait for that one.
// Here it is fetched when it is needed, as the others are.
const { getStableChunkSource } = Chunk.prototype;
Chunk.prototype.getStableChunkSource = function (config) {
  if (this.name === SHARED) this.isAsync = true;
  return getStableChunkSource.call(this, config);
};

/**
 * Fetches the shared file before any that may need it; each is fetched once. What fails is tried again at once: when
 * somebody leaves for another address, Firefox breaks off what is on its way, and shows this page until that one comes.
 */
const fetchSharedFirst = (shared, independent) => {
  const load = `p=>${JSON.stringify(independent)}.includes(p)?f(p):f('/${shared}').then(()=>f(p))`;
  const set = `set(l){const f=p=>l(p).catch(()=>l(p));load=${load}}`;
  return `{let load;Object.defineProperty(globalThis,'__loadBundleAsync',{get:()=>load,${set}})}`;
};

/**
 * Puts into the file of the start what the first routes draw. The routes themselves stay files that the router loads.
 */
const withFirstLoad = (config) => {
  const serialize = config.serializer.customSerializer;
  const serializeFirstLoad = async (entryPoint, preModules, graph, options) => {
    const { platform, dev } = graph.transformOptions;
    if (platform !== 'web' || dev || entryPoint !== START) return serialize(entryPoint, preModules, graph, options);

    for (const pattern of [ROUTES, SERVICES])
      if (![...graph.dependencies.keys()].some((path) => pattern.test(path))) fail(`No file matches ${pattern}`);
    const start = graph.dependencies.get(entryPoint);
    for (const { path, dependencies } of graph.dependencies.values()) {
      for (const dependency of dependencies.values()) {
        const { absolutePath, data } = dependency;
        if (SERVICES.test(absolutePath)) data.data.asyncType = null;
        if (ROUTES.test(path) && !data.data.asyncType) start.dependencies.set(`${path} ${absolutePath}`, dependency);
      }
    }

    const output = await serialize(entryPoint, preModules, graph, options);
    const scripts = output.artifacts.filter(({ type }) => type === 'js');
    const shared = scripts.find(({ filename }) => basename(filename).startsWith('__common-'));
    const entry = scripts.find(({ metadata }) => metadata.requires.includes(shared?.filename));
    if (!entry) fail('There is no file that screens share');
    const routes = scripts.filter(({ metadata }) => metadata.modulePaths.some((path) => ROUTES.test(path)));
    const independent = routes.map(({ filename }) => `/${filename}`);
    // The first of the calls that run the modules.
    if (!RUN.test(entry.source)) fail('Nothing runs the modules');
    entry.source = entry.source.replace(RUN, `${fetchSharedFirst(shared.filename, independent)}\n$&`);

    // Browsers cache a file for good: another content needs another name.
    const name = basename(entry.filename, '.js');
    const newName = name.replace(/[0-9a-f]+$/, createHash('md5').update(entry.source).digest('hex'));
    entry.source = entry.source.replaceAll(name, newName);
    for (const file of output.artifacts) file.filename = file.filename.replace(name, newName);
    return output;
  };
  config.serializer.customSerializer = Object.assign(serializeFirstLoad, serialize);
  return config;
};

module.exports = { withFirstLoad };
