import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { remedyOf } from '../http/reportFailure.ts';
import { openStore } from '../store/store.ts';
import { makeOwner } from './makeOwner.ts';

const usage = `Makes an account an owner of the platform: it opens the operators' console, and decides who else does.

  npm run operator -- ADDRESS

The account must be there already; the server may be running. DATA_DIR names its folder, if that isn't "data".`;

const main = () => {
  const [email] = process.argv.slice(2);
  const dataDir = process.env.DATA_DIR;
  if (!email?.includes('@') || !dataDir) throw new Error(usage);
  if (!existsSync(join(dataDir, 'quorvelane.db'))) throw new Error(`No server has run in ${dataDir} yet.`);
  // Not all services: they would count as a start of the server, while another one goes on.
  const store = openStore(dataDir);
  try {
    const { hasFactor } = makeOwner(store, email);
    console.log(`${email} owns the platform now. The console stands in the settings of the application.`);
    if (!hasFactor) console.log('It opens once the account has a second factor, which its settings offer.');
  } finally {
    store.close();
  }
};

try {
  main();
} catch (error) {
  console.error(remedyOf(error) ?? (error as Error).message);
  process.exitCode = 1;
}
