/*
 * Starts a real server on a temporary folder and checks its rows of `tips` across a restart. The
 * first start must yield one row per type, none of them intrusive. The test then changes the
 * stored rows, restarts on the same data, and finally creates an account to see which notes count
 * as dismissed for it.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { Constants } from '@quorvelane/domain/enums';
import { expect, it } from 'vitest';
import { startServer } from '../startServer.ts';
import { tipId } from './addMissingTips.ts';

it('has a row for each note at every start, and greets nobody with what came before their first day', async () => {
  const dataDir = mkdtempSync(join(tmpdir(), 'quorvelane-tips-'));
  const server = await startServer({ dataDir, port: 0, withoutRates: true });
  const { tip_type: types } = Constants.public.Enums;
  const search = tipId('appointment_search_2026');
  const zoom = tipId('calendar_zoom_2026');
  // Reads `server.services` at each call, so it also works after the restart.
  const intrusiveTypes = () => server.services.rows.find('tips', { intrusive: 1 }).map(({ type }) => type);
  try {
    expect(
      server.services.rows
        .find('tips', {})
        .map(({ type }) => type)
        .sort(),
    ).toEqual([...types].sort());
    expect(intrusiveTypes()).toEqual([]);

    // Data from before the search, with a note that was made to open by itself.
    const { store, rows } = server.services;
    // One row is missing and one differs from its default, so the restart must add the first and
    // leave the second alone.
    store.transaction(() => {
      rows.remove('tips', search);
      rows.write('tips', { id: zoom, type: 'calendar_zoom_2026', intrusive: 1 });
    });
    await server.restart();
    expect(server.services.rows.find('tips', {})).toHaveLength(types.length);
    expect(server.services.rows.read('tips', search)).toMatchObject({ type: 'appointment_search_2026', intrusive: 0 });
    expect(intrusiveTypes()).toEqual(['calendar_zoom_2026']);

    // Created while an intrusive note exists, so that note must already be in the new account's
    // dismissed list.
    const { id } = await server.services.accounts.createAccount({ email: 'new@example.com', confirmed: true });
    const [preferences] = server.services.rows.find('user_preferences', { user_id: id });
    expect(preferences?.whats_new_dismissed_intrusive_tips).toBe('["calendar_zoom_2026"]');
  } finally {
    await server.stop();
    rmSync(dataDir, { recursive: true });
  }
});
