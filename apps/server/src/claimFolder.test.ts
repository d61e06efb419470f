/*
 * Checks both refusals of `claimFolder`: a folder claimed for a public address rejects a start
 * without one, and a folder with demonstration accounts rejects a public start. Each test has a
 * temporary folder of its own.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { claimFolder } from './claimFolder.ts';
import { emailOf } from './demo/team.ts';
import { makeServices } from './services.ts';
import { publicly } from './test/fetchPublicly.ts';

let folder: string;
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'quorvelane-folder-'));
});
afterEach(() => rmSync(folder, { recursive: true }));

it('puts no demonstration among the patients of clinics', () => {
  claimFolder(folder, publicly);
  // The second call shows that a claimed folder opens again under the same address.
  claimFolder(folder, publicly);
  expect(() => claimFolder(folder)).toThrow(/data of https:\/\/clinic\.example/);
});

it('lets nobody of the demonstration into the server of clinics', () => {
  claimFolder(folder);
  const { accounts, store } = makeServices(folder, () => 'http://localhost');
  // The refusal below depends on the ending of this address, by which `claimFolder` finds
  // demonstration accounts.
  accounts.addAccount({ email: emailOf({ key: 'owner' }), confirmed: true });
  store.close();
  expect(() => claimFolder(folder, publicly)).toThrow(/Choose another DATA_DIR/);
  // A refused start changes nothing.
  claimFolder(folder);
});
