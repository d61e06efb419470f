import { screen, waitFor } from '@testing-library/react';
import type { UserEvent } from '@testing-library/user-event';
import type { SaveFile } from '#/device/saveFile/SaveFile';

const saved: string[] = [];

/** Keeps what would be saved: `vi.mock('#/device/saveFile', () => import('#test/savedCsv'));` */
export const saveFile: SaveFile = async (data) => {
  saved.push(String(data));
  return true;
};

/** Exports the list on screen as CSV. Returns the lines above the table, and its rows by the titles of the columns. */
export const exportCsv = async (user: UserEvent) => {
  const { length } = saved;
  await waitFor(async () => {
    await user.click(screen.getByTestId('export-button'));
    await user.click(await screen.findByTestId('export-csv'));
  });
  await waitFor(() => {
    if (saved.length === length) throw new Error('Nothing was saved yet');
  });
  const [head = '', table = ''] = saved.at(-1)?.split('\n\n') ?? [];
  const [titles = [], ...records] = table.split('\r\n').map((record) => record.split(','));
  const rows = records.map((cells) => Object.fromEntries(titles.map((title, place) => [title, cells[place] ?? ''])));
  return { head, rows };
};
