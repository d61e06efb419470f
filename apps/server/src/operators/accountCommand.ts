import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { foldEmail } from '@quorvelane/domain/foldEmail';
import { foldPhone } from '../auth/contacts.ts';
import { remedyOf } from '../http/reportFailure.ts';
import { openStore, type Store } from '../store/store.ts';

/** The id of the account that has this address or number. */
export const accountNamed = ({ sqlite }: Store, name: string): string => {
  const isEmail = name.includes('@');
  const userId = sqlite
    .prepare<[string], string>(`select id from accounts where ${isEmail ? 'email' : 'phone'} = ?`)
    .pluck()
    .get(isEmail ? foldEmail(name) : foldPhone(name));
  if (userId) return userId;
  const hint = isEmail ? '' : ' An address has an @, and a number its country code, as +963944123456.';
  throw new Error(`Nobody has an account with ${name}.${hint}`);
};

/** Does `work` for the account that the command line names, on the data of a server that may be running. */
export const accountCommand = (usage: string, work: (store: Store, name: string) => void): void => {
  try {
    const [name, ...others] = process.argv.slice(2);
    const dataDir = process.env.DATA_DIR;
    if (!name || name.startsWith('-') || others.length > 0 || !dataDir) throw new Error(usage);
    if (!existsSync(join(dataDir, 'quorvelane.db'))) throw new Error(`No server has run in ${dataDir} yet.`);
    // Not all services: they would count as a start of the server, while another one goes on.
    const store = openStore(dataDir);
    try {
      work(store, name);
    } finally {
      store.close();
    }
  } catch (error) {
    console.error(remedyOf(error) ?? (error as Error).message);
    process.exitCode = 1;
  }
};
