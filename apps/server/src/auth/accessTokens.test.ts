/*
 * Signs two tokens against a throwaway store and checks what `find` gives back for each.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { openStore } from '../store/store.ts';
import { makeAccessTokens } from './accessTokens.ts';

it('remembers a token only if it is no longer than usual, and without what nobody asks of it', async () => {
  const dataDir = mkdtempSync(join(tmpdir(), 'quorvelane-'));
  const store = openStore(dataDir);
  const tokens = makeAccessTokens(store);
  const exp = Math.floor(Date.now() / 1000) + 60;
  const needed = { sub: 'rana', session_id: 'phone', aal: 'aal1', amr: [], mfa_enabled: false, exp } as const;
  const sign = (note: string) => tokens.sign({ ...needed, amr: [], user_metadata: { note } }, 'https://clinic.test');

  expect(tokens.find(await sign('short'))).toEqual(needed);
  // The note alone has 4000 characters. `sign` and `verify` both offer the token to be kept, and
  // it is still not found afterwards: a long token is verified by its signature each time.
  const long = await sign('long'.repeat(1000));
  expect(await tokens.verify(long)).toMatchObject(needed);
  expect(tokens.find(long)).toBeUndefined();
  store.close();
  rmSync(dataDir, { recursive: true });
});
