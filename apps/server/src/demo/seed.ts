/*
 * Command that fills a data folder with the large made-up clinic and prints how many rows some of
 * its tables got. It claims the folder, opens the services, refuses a folder that already has the
 * clinic, and then seeds. Failures end up in the handler at the bottom, which prints a remedy or
 * the message.
 */
import { parseArgs } from 'node:util';
import { claimFolder } from '../claimFolder.ts';
import { remedyOf } from '../http/reportFailure.ts';
import { makeServices } from '../services.ts';
import { DEMO_CLINIC, seedDemoClinic } from './demoClinic.ts';

const usage = `Fills an empty data folder with a made-up clinic.

  --size large          30,000 patients and what five years bring (some minutes)
  --data-dir FOLDER     or DATA_DIR

Without it, the server itself makes a small clinic when it first starts.`;

/** SQLite's page cache: pages of the many indexes that don't fit are written and read again and again. */
const CACHE_KIB = 200_000;

const main = async () => {
  const text = { type: 'string' } as const;
  const { values } = parseArgs({ options: { size: text, 'data-dir': text } });
  // The option wins over the environment variable.
  const dataDir = values['data-dir'] ?? process.env.DATA_DIR;
  if (values.size !== 'large' || !dataDir) throw new Error(usage);

  claimFolder(dataDir);
  const services = makeServices(dataDir, () => 'http://localhost', process.env.OBJECT_STORAGE);
  // From here on the store is open, so it is closed on refusal and failure too.
  try {
    const { rows, store } = services;
    if (rows.read('organizations', DEMO_CLINIC)) {
      throw new Error(`There is a clinic in ${dataDir} already. Name an empty folder in DATA_DIR.`);
    }
    // SQLite reads a negative size as KiB and a positive one as pages.
    store.sqlite.pragma(`cache_size = -${CACHE_KIB}`);
    console.log(`Making a large clinic in ${dataDir}; this takes some minutes.`);
    await seedDemoClinic(services, { size: 'large' });
    for (const table of ['patient_profiles', 'patient_appointments', 'treatments', 'transactions', 'audit_log']) {
      const count = store.sqlite.prepare<[], number>(`select count(*) from ${table}`).pluck().get();
      console.log(`  ${table}: ${count?.toLocaleString('en')}`);
    }
  } finally {
    services.store.close();
  }
};

main().catch((error: Error) => {
  console.error(remedyOf(error) ?? error.message);
  // Setting the code instead of exiting at once lets pending output finish.
  process.exitCode = 1;
});
