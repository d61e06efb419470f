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

/** The pages before signing in, and the notice that stands beside them. */
const SIGNED_OUT = /\/clinic\/src\/(app\/(auth\/.+|invite|account-deleted)|screens\/auth\/ConsentBanner)\.tsx$/;

const START = join(__dirname, 'src/start.ts');
const SHARED = '/__common.js';
const SIGNED_OUT_SHARED = '/__signedOut.js';
const RUN = /^__r\(/m;

const fail = (reason) => {
  throw new Error(`firstLoad.js no longer fits what Metro makes: ${reason}`);
};

/** The modules with these paths, and all that they import at once. */
const withImports = (paths, graph) => {
  const found = new Set(paths);
  for (const path of found) {
    for (const { absolutePath, data } of graph.dependencies.get(path)?.dependencies.values() ?? [])
      if (absolutePath && !data.data.asyncType) found.add(absolutePath);
  }
  return found;
};

// Metro makes a file of every screen, and one more of all that two of them share: each start would wait for that one.
// Here it is fetched when it is needed, as the others are.
const { getFilename, getStableChunkSource, serializeToAssetsAsync } = Chunk.prototype;
Chunk.prototype.getStableChunkSource = function (config) {
  if (this.name === SHARED) this.isAsync = true;
  return getStableChunkSource.call(this, config);
};

// The start names most files. Of the digits that stand for their content, which don't compress, twelve are enough.
Chunk.prototype.getFilename = function (source) {
  return getFilename.call(this, source).replace(/(-[0-9a-f]{12})[0-9a-f]{20}(?=\.js$)/, '$1');
};

// The pages before signing in need little of it. A new device waits for them: they get a file with copies of that part.
// What is there twice is taken from the file that comes first.
Chunk.prototype.serializeToAssetsAsync = async function (config, chunksByPath, filenames, options) {
  const assets = await serializeToAssetsAsync.call(this, config, chunksByPath, filenames, options);
  if (this.name !== SHARED) return assets;
  const pages = [...this.graph.dependencies.keys()].filter((path) => SIGNED_OUT.test(path));
  const needed = withImports(pages, this.graph);
  const modules = new Set([...this.deps].filter(({ path }) => needed.has(path)));
  const copies = new Chunk(SIGNED_OUT_SHARED, modules, this.graph, this.options, true, true);
  copies.requiredChunks = this.requiredChunks;
  filenames.set(copies, copies.getFilename(''));
  return [...assets, ...(await serializeToAssetsAsync.call(copies, config, chunksByPath, filenames, options))];
};

/** Tells files apart in less room than their names take: the digits that stand for their content. */
const digestOf = (filename) => filename.slice(-15, -7);

/**
 * Fetches what a file needs before that file itself; each is fetched once. What fails is tried again at once: when
 * somebody leaves for another address, Firefox breaks off what is on its way, and shows this page until that one comes.
 * The start already asks for files before Expo has set the function that fetches them: these wait for it.
 */
const fetchNeededFirst = ({ shared, signedOut, independent, needCopies }) => {
  const isAmong = (filenames) => `'${filenames.map(digestOf).join(' ')}'.includes(p.slice(-15,-7))`;
  const needed = `${isAmong(independent)}?0:${isAmong(needCopies)}?'${signedOut}':'${shared}'`;
  const load = `async p=>{const l=await fetcher,f=p=>l(p).catch(()=>l(p)),n=${needed};if(n)await f(n);return f(p)}`;
  const property = `{get:()=>load,set:l=>start(l)}`;
  return `{let start;const fetcher=new Promise(r=>{start=r}),load=${load};Object.defineProperty(globalThis,'__loadBundleAsync',${property})}`;
};

/** Browsers cache a file for good: another content needs another name. */
const nameAfterContent = (script, artifacts) => {
  const name = basename(script.filename, '.js');
  const digest = createHash('md5').update(script.source).digest('hex');
  const newName = name.replace(/[0-9a-f]+$/, ({ length }) => digest.slice(0, length));
  script.source = script.source.replaceAll(name, newName);
  for (const file of artifacts) file.filename = file.filename.replace(name, newName);
};

/** Puts the first routes into the file of the start, with all that they draw. */
const withFirstLoad = (config) => {
  const serialize = config.serializer.customSerializer;
  const serializeFirstLoad = async (entryPoint, preModules, graph, options) => {
    const { platform, dev } = graph.transformOptions;
    if (platform !== 'web' || dev || entryPoint !== START) return serialize(entryPoint, preModules, graph, options);

    for (const pattern of [ROUTES, SERVICES, SIGNED_OUT])
      if (![...graph.dependencies.keys()].some((path) => pattern.test(path))) fail(`No file matches ${pattern}`);
    for (const { dependencies } of graph.dependencies.values()) {
      for (const { absolutePath, data } of dependencies.values())
        if (ROUTES.test(absolutePath) || SERVICES.test(absolutePath)) data.data.asyncType = null;
    }

    const output = await serialize(entryPoint, preModules, graph, options);
    const scripts = output.artifacts.filter(({ type }) => type === 'js');
    const shared = scripts.find(({ filename }) => basename(filename).startsWith('__common-'));
    const entry = scripts.find(({ metadata }) => metadata.requires.includes(shared?.filename));
    if (!entry) fail('There is no file that screens share');
    const signedOut = scripts.find(({ filename }) => basename(filename).startsWith('__signedOut-'));
    nameAfterContent(signedOut, output.artifacts);

    const inShared = new Set(shared.metadata.modulePaths);
    const copied = new Set(signedOut.metadata.modulePaths);
    const [independent, needCopies] = [[], []];
    for (const { filename, metadata } of scripts.filter((script) => script !== entry)) {
      const needed = [...withImports(metadata.modulePaths, graph)].filter((path) => inShared.has(path));
      if (needed.length === 0) independent.push(filename);
      else if (needed.every((path) => copied.has(path))) needCopies.push(filename);
    }
    // The first of the calls that run the modules.
    if (!RUN.test(entry.source)) fail('Nothing runs the modules');
    const names = { shared: `/${shared.filename}`, signedOut: `/${signedOut.filename}` };
    const loader = fetchNeededFirst({ ...names, independent, needCopies });
    entry.source = entry.source.replace(RUN, () => `${loader}\n__r(`);
    nameAfterContent(entry, output.artifacts);
    return output;
  };
  config.serializer.customSerializer = Object.assign(serializeFirstLoad, serialize);
  return config;
};

module.exports = { withFirstLoad };
