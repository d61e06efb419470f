/*
 * Saves the same file name three times into one folder on the disk, through the file fixture, and
 * reads back which names came out.
 */
import { readdirSync, rmSync } from 'node:fs';
import { dirname } from 'node:path';
import { afterAll, expect, it, vi } from 'vitest';
import { Directory, Paths } from '../files/fixtures/expoFileSystem';
import { saveFile } from './index.ts';

vi.mock('expo-file-system', () => import('../files/fixtures/expoFileSystem'));
// The platform is read as soon as the tested module loads, so it has to be mocked.
vi.mock('react-native', () => ({ Platform: { OS: 'ios' } }));
afterAll(() => rmSync(dirname(Paths.document.path), { recursive: true }));

it('saves a second export beside the first, though an iPhone refuses its name', async () => {
  // The second finds "patients.csv" taken and becomes "patients 2.csv"; the third finds both taken
  // and gets 3.
  for (const text of ['one', 'two', 'three']) expect(await saveFile(text, 'patients.csv', 'text/csv')).toBe(true);
  const { path } = await Directory.pickDirectoryAsync();
  expect(readdirSync(path).sort()).toEqual(['patients 2.csv', 'patients 3.csv', 'patients.csv']);
});
