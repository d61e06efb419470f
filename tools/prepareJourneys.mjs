import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { run } from './run.mjs';

const remove = (folder) => rmSync(folder, { recursive: true, force: true });

/**
 * Makes the demonstration clinic and a signed-in device of each member, which the journeys copy: signing in and
 * downloading the clinic take a browser longer than what most journeys do then. Returns the environment variable by
 * which they find it, and a function that removes it.
 */
export const prepareClinic = async (env) => {
  const folder = mkdtempSync(join(tmpdir(), 'quorvelane-prepared-'));
  try {
    await run(process.execPath, ['--import', 'tsx', 'e2e/support/prepareClinic.mts', folder], { env });
  } catch (error) {
    remove(folder);
    throw new Error(`${error.message}\n${error.output ?? ''}`);
  }
  return { setting: { PREPARED_CLINIC: folder }, remove: () => remove(folder) };
};

/** Runs once before the journeys, unless that has been done for them already. */
export default async () => {
  // Firefox stores a device's data under the server's port, which is another one each time.
  if (process.env.FIREFOX || process.env.PREPARED_CLINIC) return undefined;
  const clinic = await prepareClinic();
  Object.assign(process.env, clinic.setting);
  return clinic.remove;
};
