import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { openBuilds } from './openBuilds.ts';

/** What came after Chrome 109, under its owner. */
const NEWER: Readonly<Record<string, readonly string[]>> = {
  'Array.prototype': ['toReversed', 'toSorted', 'toSpliced', 'with'],
  'Uint8Array.prototype': ['setFromBase64', 'setFromHex', 'toBase64', 'toHex'],
  'Int8Array.__proto__.prototype': ['toReversed', 'toSorted', 'with'],
  'ArrayBuffer.prototype': ['resize', 'transfer', 'transferToFixedLength'],
  'String.prototype': ['isWellFormed', 'toWellFormed'],
  'Set.prototype': [
    'difference',
    'intersection',
    'isDisjointFrom',
    'isSubsetOf',
    'isSupersetOf',
    'symmetricDifference',
    'union',
  ],
  'Map.prototype': ['getOrInsert', 'getOrInsertComputed'],
  'Iterator.prototype': [
    'drop',
    'every',
    'filter',
    'find',
    'flatMap',
    'forEach',
    'map',
    'reduce',
    'some',
    'take',
    'toArray',
  ],
  'URLSearchParams.prototype': ['size'],
  'ReadableStream.prototype': ['values'],
  'Headers.prototype': ['getSetCookie'],
  'Blob.prototype': ['bytes'],
  'Response.prototype': ['bytes'],
  'Document.prototype': ['caretPositionFromPoint', 'startViewTransition'],
  'Element.prototype': ['getHTML', 'moveBefore', 'setHTMLUnsafe'],
  'HTMLElement.prototype': ['hidePopover', 'popover', 'showPopover', 'togglePopover'],
  AbortSignal: ['any'],
  Array: ['fromAsync'],
  Error: ['isError'],
  Intl: ['DurationFormat'],
  Map: ['groupBy'],
  Math: ['f16round', 'sumPrecise'],
  Object: ['groupBy'],
  Promise: ['try', 'withResolvers'],
  RegExp: ['escape'],
  URL: ['canParse', 'parse'],
  Uint8Array: ['fromBase64', 'fromHex'],
  globalThis: ['CloseWatcher', 'Float16Array', 'Iterator', 'Temporal'],
};

/** Runs before all else in pages and workers. Files are opened as they were: `mode` was not known. */
const FORGET = `
if (!globalThis.localStorage?.getItem('isUpdated')) {
  for (const [path, names] of Object.entries(${JSON.stringify(NEWER)})) {
    const owner = path.split('.').reduce((found, name) => found?.[name], globalThis);
    for (const name of names) if (owner) delete owner[name];
  }
  const files = globalThis.FileSystemFileHandle?.prototype;
  const open = files?.createSyncAccessHandle;
  if (open) files.createSyncAccessHandle = function () { return open.call(this); };
}
`;

/**
 * The web build for a journey in Chromium as it was at version 109: its pages and workers first forget what came later.
 * `updateBrowser` gives it back to the pages that a device opens from then on. Syntax and styles stay today's.
 */
export const openOlderBuild = () => {
  const builds = openBuilds();
  const change = (path: string, change: (text: string) => string) => {
    const file = join(builds.webRoot, path);
    writeFileSync(file, change(readFileSync(file, 'utf8')));
  };
  writeFileSync(join(builds.webRoot, 'forget.js'), FORGET);
  change('index.html', (page) => page.replace('<head>', '<head><script src="/forget.js"></script>'));
  for (const worker of ['worker', 'databaseWorker', 'checkpointWorker'])
    change(`@powersync/${worker}.js`, (source) => `import '/forget.js';\n${source}`);
  change('sw.js', (source) => `${FORGET}${source}`);
  return { webRoot: builds.webRoot, close: builds.close };
};
