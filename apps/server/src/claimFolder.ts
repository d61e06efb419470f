import { type PublicSettings, WrongSetting } from './publicSettings.ts';
import { isHalfCopy } from './restore/copyServer.ts';
import { openStore } from './store/store.ts';

/**
 * Keeps demonstrations and clinics apart: the passwords and codes of one open everything in the same folder. It belongs
 * to clinics from the first start with a public address on; starting it without one would put made-up people among their
 * patients. To be called before anything else is written there.
 */
export const claimFolder = (dataDir: string, publicly?: PublicSettings): void => {
  if (isHalfCopy(dataDir)) {
    throw new WrongSetting(`The copy in ${dataDir} was never finished, and lacks the clinics' data. Use another one.`);
  }
  const store = openStore(dataDir);
  try {
    const address = store.sqlite
      .prepare<[], string>("select value from server_values where name = 'public_url'")
      .pluck()
      .get();
    if (!publicly) {
      if (!address) return;
      throw new WrongSetting(
        `The data of ${address} is in ${dataDir}. Start with its settings, or choose another DATA_DIR.`,
      );
    }
    const isDemonstration = store.sqlite
      .prepare("select 1 from accounts where email like '%@demo.quorvelane.test' limit 1")
      .get();
    if (isDemonstration) {
      throw new WrongSetting(
        `The demonstration is in ${dataDir}, and its people could sign in. Choose another DATA_DIR for clinics.`,
      );
    }
    store.replace('public_url', publicly.origin);
    if (address && address !== publicly.origin) {
      console.warn(`The address was ${address} before: passkeys that were made there open nothing any more.`);
    }
  } finally {
    store.close();
  }
};
