/*
 * Builds a folder of made-up browsers and makes it the whole `PATH`, so that `findBrowser` has to
 * choose among them by its own rules.
 */
import { mkdirSync, mkdtempSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, expect, it, vi } from 'vitest';
import { findBrowser } from './findBrowser.mjs';

const folder = mkdtempSync(join(tmpdir(), 'quorvelane-browsers-'));
afterEach(() => {
  vi.unstubAllEnvs();
  rmSync(folder, { recursive: true });
});

it('passes over the browsers of Ubuntu, Snaps that see no temporary files, unless CHROMIUM names one', async () => {
  mkdirSync(join(folder, 'bin'));
  writeFileSync(join(folder, 'bin/snap'), '');
  // Recognised by its real path, which ends in `/bin/snap`; the next one by its short script's
  // text.
  symlinkSync(join(folder, 'bin/snap'), join(folder, 'chromium'));
  writeFileSync(join(folder, 'chromium-browser'), '#!/bin/sh\nexec /snap/bin/chromium "$@"\n');
  writeFileSync(join(folder, 'google-chrome'), '');
  vi.stubEnv('CHROMIUM', undefined);
  vi.stubEnv('PATH', folder);
  expect(await findBrowser('Chromium')).toEqual({ CHROMIUM: join(folder, 'google-chrome') });
  // A path named in the setting is returned before the check for Snaps, so the same link now
  // counts.
  vi.stubEnv('CHROMIUM', join(folder, 'chromium'));
  expect(await findBrowser('Chromium')).toEqual({ CHROMIUM: join(folder, 'chromium') });
});
