/*
 * Checks the phone's printing against a mocked print module and the file fixture: first the
 * options that reach the dialog, then a PDF's way from a written file to its bytes.
 */
import { File, Paths } from 'expo-file-system';
import { printAsync, printToFileAsync } from 'expo-print';
import { expect, it, vi } from 'vitest';
import { printing } from './index.ts';

vi.mock('expo-file-system', () => import('../files/fixtures/expoFileSystem'));
vi.mock('expo-print', () => ({
  Orientation: { landscape: 'landscape' },
  printAsync: vi.fn(async () => undefined),
  printToFileAsync: vi.fn(),
}));

/**
 * In points, 72 to an inch: 297 mm / 25.4 * 72 = 841.9, rounded to 842, and 210 mm gives 595.
 */
const A4_ACROSS = { width: 842, height: 595, margins: { top: 34, right: 34, bottom: 34, left: 34 } };

it('prints and saves lists on A4 across, with margins', async () => {
  await printing.print('<p>قائمة</p>');
  expect(printAsync).toHaveBeenCalledWith({ html: '<p>قائمة</p>', ...A4_ACROSS, orientation: 'landscape' });

  // Stands in for what the system's printing would have written, since the mock makes no file.
  const file = new File(Paths.cache, 'made.pdf');
  file.write(new Uint8Array([37, 80, 68, 70]));
  vi.mocked(printToFileAsync).mockResolvedValue({ uri: file.uri, numberOfPages: 1 });
  if (printing.toPdf === 'unsupported') throw new Error('Phones make PDF files.');
  expect([...(await printing.toPdf('<p>قائمة</p>'))]).toEqual([37, 80, 68, 70]);
  expect(printToFileAsync).toHaveBeenCalledWith({ html: '<p>قائمة</p>', ...A4_ACROSS });
  // Reading the bytes also deletes the file, so no patient list stays in the cache.
  expect(file.exists).toBe(false);
});
