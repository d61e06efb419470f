import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { run } from './run.mjs';

/**
 * Runs once before the journeys: makes the demonstration clinic and a signed-in device of each member, which the
 * journeys copy. Signing in and downloading the clinic take a browser longer than what most journeys do then.
 */
export default async () => {
  // What Firefox keeps belongs to the port of the server, which is another one each time.
  if (process.env.FIREFOX) return undefined;
  const folder = mkdtempSync(join(tmpdir(), 'quorvelane-prepared-'));
  const remove = () => rmSync(folder, { recursive: true, force: true });
  try {
    await run(process.execPath, ['--import', 'tsx', 'e2e/support/prepareClinic.mts', folder]);
  } catch (error) {
    remove();
    throw new Error(`${error.message}\n${error.output ?? ''}`);
  }
  process.env.PREPARED_CLINIC = folder;
  return remove;
};
