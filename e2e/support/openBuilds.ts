import { cpSync, mkdtempSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { webRoot as built } from './clinic.ts';

const SCRIPTS = '_expo/static/js/web';

type Version = { buildId: string; capabilities: string[] };

/**
 * A copy of the web build that newer ones can replace while a server shows it:
 *
 *     const builds = openBuilds();
 *     const clinic = await openClinic(undefined, builds.webRoot);
 *     builds.publish({ buildId: 'newer' });
 *
 * A newer one is the same application, but none of its scripts has the name of an older one's, and those are gone.
 */
export const openBuilds = () => {
  const folder = mkdtempSync(join(tmpdir(), 'quorvelane-builds-'));
  const webRoot = join(folder, 'web');
  const next = join(folder, 'next');
  const former = JSON.parse(readFileSync(join(built, '.former.json'), 'utf8'));
  const copyTo = (target: string) =>
    cpSync(built, target, {
      recursive: true,
      preserveTimestamps: true,
      // Packed copies would still have the old names in them.
      filter: (path) => !(path.slice(built.length) in former) && !/\.(br|gz)$/.test(path),
    });
  let count = 0;

  copyTo(webRoot);
  return {
    webRoot,
    publish: (version: Partial<Version>) => {
      count += 1;
      const rename = (text: string) =>
        text.replace(/(?<=-[0-9a-f]{8})[0-9a-f]{4}(?=\.js)/g, String(count).padStart(4, '0'));
      const { buildId, capabilities }: Version = {
        ...JSON.parse(readFileSync(join(webRoot, 'version.json'), 'utf8')),
        ...version,
      };
      copyTo(next);
      const scripts = readdirSync(join(next, SCRIPTS)).map((name) => join(SCRIPTS, name));
      for (const path of ['build.json', 'index.html', ...scripts]) {
        const text = rename(readFileSync(join(next, path), 'utf8'));
        rmSync(join(next, path));
        writeFileSync(
          join(next, rename(path)),
          text.replace(/(?<="quorvelane-build" content=")[^"]*/, () => buildId),
        );
      }
      writeFileSync(join(next, 'version.json'), JSON.stringify({ buildId, capabilities }));
      rmSync(webRoot, { recursive: true });
      renameSync(next, webRoot);
    },
    close: () => rmSync(folder, { recursive: true, force: true }),
  };
};
