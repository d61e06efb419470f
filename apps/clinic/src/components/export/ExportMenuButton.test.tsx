/*
 * Checks that choosing a format while the first sync is incomplete shows one toast and never reads
 * the rows, since a file made then could lack some without saying so.
 */
import { screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { openTestClinic } from '#test/openTestClinic';
import { toasts$ } from '../toast';
import { ExportMenuButton } from './ExportMenuButton';

it('exports nothing before the first sync is complete', async () => {
  const clinic = await openTestClinic();
  clinic.changeStatus({ isFirstSyncCompleted: false });
  const fetchRows = vi.fn(async () => []);
  const config = { title: 'المهام', filename: 'tasks', columns: {}, filterDescribers: {} };
  const user = await clinic.show(
    <ExportMenuButton config={config} filters={{}} fetchRows={fetchRows} isEmpty={false} />,
  );
  await user.click(screen.getByTestId('export-button'));
  await user.click(await screen.findByTestId('export-csv'));
  expect(toasts$.peek().map(({ text }) => text)).toEqual([expect.stringContaining('بعد انتهاء المزامنة الأولى')]);
  expect(fetchRows).not.toHaveBeenCalled();
  // The toasts live in a module-level store, so they are cleared for whatever test runs next in
  // this file.
  toasts$.set([]);
  await clinic.close();
});
