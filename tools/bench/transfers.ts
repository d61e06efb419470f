/*
 * Checks that the page stays fluent while a 50 MB file travels in either direction. One file
 * serves both: it is sent first, the device's upload copy is discarded, and the same id is then
 * requested again. Each direction runs inside the frame watcher until the document engine reports
 * the end of the transfer.
 */
import type { Page } from 'playwright-core';
import { dataSystemOf } from '../../e2e/support/dataSystemOf.ts';
import { pickFile, sendFile } from '../../e2e/support/sendFile.ts';
import { waitForRest } from './openings.ts';
import type { Line } from './printTable.ts';
import { watchFrames } from './watchFrames.ts';

const BYTES = 50 * 1024 * 1024;
const LONGEST_FRAME_MS = 50;

/** Measures the longest frame while a large scan is sent, and while it is fetched again. */
export const measureTransfers = async (page: Page): Promise<Line[]> => {
  await page.goto('/patients');
  await page.getByTestId('patients').waitFor();
  const system = await dataSystemOf(page);
  // Starts the document engine beforehand, so that its start does not count among the frames of
  // the upload.
  await system.evaluate((system) => system.ensureDocuments());
  await waitForRest(page);

  const longestFrame = async (direction: 'upload' | 'download', begin: () => Promise<string>) => {
    const { frames } = await watchFrames(page, async () => {
      const id = await begin();
      await system.evaluate(
        async (system, { id, direction }) => {
          const engine = await system.ensureDocuments();
          const row = await engine.awaitTransfer(id, direction);
          // A transfer that failed early would otherwise pass as one with short frames.
          if (row?.status !== 'succeeded') throw new Error(`The file did not arrive: ${row?.error}`);
        },
        { id, direction },
      );
    });
    // The 0 covers an empty list, for which Math.max alone gives -Infinity.
    return Math.max(0, ...frames);
  };

  const source = await pickFile(page, BYTES);
  // Kept outside the callback because the discarding and the download need the id that sending
  // returns.
  let id = '';
  const sending = await longestFrame('upload', async () => {
    id = await sendFile(page, source);
    return id;
  });
  // Otherwise the device's own copy would do, and nothing would be fetched.
  await system.evaluate(async (system, id) => (await system.ensureDocuments()).discardUpload(id), id);
  const fetching = await longestFrame('download', async () => {
    await system.evaluate(async (system, id) => (await system.ensureDocuments()).requestDownload(id), id);
    return id;
  });
  return [
    { name: 'longest frame while 50 MB are sent', unit: 'ms', limit: LONGEST_FRAME_MS, value: sending },
    { name: 'longest frame while 50 MB are fetched', unit: 'ms', limit: LONGEST_FRAME_MS, value: fetching },
  ];
};
