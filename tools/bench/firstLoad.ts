import { existsSync, readFileSync } from 'node:fs';
import { SourceMap } from 'node:module';
import { join } from 'node:path';
import { gzipSync } from 'node:zlib';

const kilobytes = (text: string) => gzipSync(text).length / 1000;

/** The scripts that `index.html` of a web build names: every start waits for them. */
const scriptsOf = (folder: string) =>
  [...readFileSync(join(folder, 'index.html'), 'utf8').matchAll(/<script src="([^"]+)"/g)].map(([, path = '']) =>
    join(folder, path),
  );

/** The largest `firstLoadOf` that is allowed. */
export const FIRST_LOAD_LIMIT = 630;

/** The compressed size of the scripts that every start waits for, in kilobytes. */
export const firstLoadOf = (folder: string) =>
  scriptsOf(folder).reduce((sum, script) => sum + kilobytes(readFileSync(script, 'utf8')), 0);

const packageOf = (source = '') =>
  /.*\/node_modules\/((?:@[^/]+\/)?[^/]+)/.exec(source)?.[1] ?? /packages\/\w+/.exec(source)?.[0] ?? 'the application';

/** The heaviest packages of a build with source maps. Their sum exceeds `firstLoadOf`: alone, each compresses worse. */
export const packagesInFirstLoad = (folder: string, count = 15) => {
  const modules = new Map<string, string[]>();
  for (const script of scriptsOf(folder)) {
    if (!existsSync(`${script}.map`)) continue;
    const map = new SourceMap(JSON.parse(readFileSync(`${script}.map`, 'utf8')));
    // Metro writes one module a line. The line's middle surely is the module's own code.
    readFileSync(script, 'utf8')
      .split('\n')
      .forEach((line, index) => {
        const entry = map.findEntry(index, Math.floor(line.length / 2));
        const name = packageOf('originalSource' in entry ? entry.originalSource : undefined);
        modules.set(name, [...(modules.get(name) ?? []), line]);
      });
  }
  return [...modules]
    .map(([name, lines]) => ({ name, size: kilobytes(lines.join('\n')) }))
    .sort((a, b) => b.size - a.size)
    .slice(0, count);
};
