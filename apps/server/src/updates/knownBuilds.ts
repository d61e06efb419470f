import { readFileSync, unwatchFile, watchFile } from 'node:fs';
import { join } from 'node:path';
import { z } from 'zod';
import { reportFailure } from '../http/reportFailure.ts';
import { perStore } from '../store/perStore.ts';
import type { Store } from '../store/store.ts';

const LOOK_EVERY_MS = 2000;

const buildSchema = z.object({
  buildId: z.string().min(1).max(200),
  capabilities: z.array(z.string().max(100)).max(1000),
});

/** The capabilities of each build that was ever published here: a tab may stay open for months. */
export const knownBuildsOf = perStore(({ sqlite, transaction }) => {
  const save = sqlite.prepare(`
    insert into client_builds values (?, ?, ?) on conflict do update set capabilities = excluded.capabilities
  `);
  const select = sqlite.prepare<[string], string>('select capabilities from client_builds where bundle_id = ?').pluck();

  return {
    note: ({ buildId, capabilities }: z.infer<typeof buildSchema>): void =>
      void transaction(() => save.run(buildId, JSON.stringify(capabilities), new Date().toISOString())),
    /** Undefined for a build that was never published here. */
    capabilitiesOf: (bundleId: string): string[] | undefined => {
      const json = select.get(bundleId);
      return json === undefined ? undefined : (JSON.parse(json) as string[]);
    },
  };
});

/** Notes the build in the folder that is served, now and whenever another one is put there; returns what ends it. */
export const keepBuildsKnown = (store: Store, webRoot: string | undefined): (() => void) => {
  if (webRoot === undefined) return () => {};
  const file = join(webRoot, 'version.json');
  const note = () => {
    try {
      knownBuildsOf(store).note(buildSchema.parse(JSON.parse(readFileSync(file, 'utf8'))));
    } catch (error) {
      // Between two builds there is no such file.
      if ((error as NodeJS.ErrnoException).code !== 'ENOENT') reportFailure('Reading what the web build can', error);
    }
  };
  note();
  watchFile(file, { interval: LOOK_EVERY_MS, persistent: false }, note);
  return () => unwatchFile(file, note);
};
