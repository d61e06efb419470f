/*
 * Times what a user meets in the documents of one patient: the query behind the list, the opening
 * of the tab, the turn to the next photo and the adding of new photos. The patient with the most
 * documents is looked up first, and all four figures are taken with that patient. The adding comes
 * last, since it changes the data: it marks its photos with a random name, counts them in the
 * page's database by that mark and deletes them by it.
 */
import { randomBytes, randomUUID } from 'node:crypto';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import sharp from 'sharp';
import { createBuildPatientDocumentsQuery } from '../../apps/clinic/src/records/documents/createBuildPatientDocumentsQuery.ts';
import { builder, toQuery } from '../../e2e/support/compileQuery.ts';
import { dataSystemOf } from '../../e2e/support/dataSystemOf.ts';
import { fillsWindow } from './fillsWindow.ts';
import { medianOf } from './medianOf.ts';
import { waitForRest } from './openings.ts';
import type { Line } from './printTable.ts';
import { measureInPage } from './queries.ts';
import { PATIENCE_MS, PRESS_MS, timeUntil } from './timeUntil.ts';

/**
 * Both the openings of the tab and the turns to the next photo are repeated this often, and the
 * median is reported.
 */
const RUNS = 7;
const CELL = '[data-testid^=explorer-item-]';
/** How long somebody who searches for a photo looks at each. */
const LOOK_MS = 700;

const PHOTOS = 30;
/** The photos are random noise, which JPEG hardly compresses: each has 4 MB. */
const PHOTO = { width: 2000, height: 1500, channels: 3 } as const;

/** For `timeUntil`: whether the viewer shows another photo than now, in full and not only its thumbnail. */
const showsAnother = (page: Page) =>
  page.evaluateHandle(() => {
    const find = () =>
      [...document.querySelectorAll<HTMLImageElement>('[data-testid=documents-gallery] img')].find((image) => {
        // The photo in front crosses the middle of the window and is taller than a third of it. In
        // a window 1200 wide, an image from 100 to 1100 qualifies, while a neighbour that starts
        // at 1300 does not.
        const { left, right, height } = image.getBoundingClientRect();
        const isInFront = left < innerWidth / 2 && right > innerWidth / 2 && height > innerHeight / 3;
        return isInFront && image.complete && image.naturalWidth > 300;
      })?.src;
    const before = find();
    // While no image qualifies, `find` gives undefined, which must not count as another photo. The
    // answer is true once a full image is in front whose address differs from the one remembered.
    return () => ![undefined, before].includes(find());
  });

const measureTurning = async (page: Page, address: string) => {
  await page.goto(address);
  await page.getByTestId('viewer-next').waitFor();
  await waitForRest(page);
  const times: number[] = [];
  for (let run = 0; run < RUNS; run++) {
    await page.waitForTimeout(LOOK_MS);
    times.push(
      await timeUntil(page, {
        event: 'click',
        // `press` is merely a function here, whereas `showsAnother` below is awaited before
        // `timeUntil` starts. It therefore remembers the photo that is in front before the click.
        press: () => page.getByTestId('viewer-next').click({ delay: PRESS_MS }),
        isShown: await showsAnother(page),
        what: 'The next photo',
      }),
    );
  }
  return medianOf(times);
};

/** The seconds from the choice of the photos until the patient has them all. They are deleted again. */
const measureAdding = async (page: Page, address: string) => {
  const folder = mkdtempSync(join(tmpdir(), 'quorvelane-photos-'));
  // 2000 × 1500 × 3 makes 9,000,000 random bytes. They are encoded once, and the same JPEG is then
  // written under thirty names.
  const photo = await sharp(randomBytes(PHOTO.width * PHOTO.height * PHOTO.channels), { raw: PHOTO })
    .jpeg({ quality: 88 })
    .toBuffer();
  // Counting and deleting both go by this prefix, so the documents that the patient already had
  // are neither counted nor removed.
  const mark = randomUUID();
  const paths = Array.from({ length: PHOTOS }, (_, index) => join(folder, `${mark} ${index}.jpg`));
  for (const path of paths) writeFileSync(path, photo);
  try {
    await page.goto(address);
    await page.locator(CELL).first().waitFor();
    await waitForRest(page);
    const system = await dataSystemOf(page);
    // The wait has to begin before the click, or the event could pass unnoticed.
    const choice = page.waitForEvent('filechooser');
    await page.getByTestId('add-documents').click();
    // The clock starts after the click on the button, just before the files are handed over.
    const startedAt = performance.now();
    await (await choice).setFiles(paths);
    const count = () =>
      system.evaluate(
        async ({ powersync }, names) =>
          (await powersync.getAll('select 1 from patient_documents where name glob ?', [names])).length,
        `${mark}*`,
      );
    // The database is asked about every 100 ms, so the result can be late by roughly that much,
    // which matters little against a limit of 10 seconds.
    while ((await count()) < PHOTOS) {
      if (performance.now() - startedAt > PATIENCE_MS) throw new Error('The photos were not added');
      await page.waitForTimeout(100);
    }
    const seconds = (performance.now() - startedAt) / 1000;
    await system.evaluate(
      ({ powersync }, names) =>
        powersync.writeTransaction(async (db) => {
          // The files go first, because they are found through the rows of `patient_documents`. In
          // the other order the inner select would find nothing and the files would stay. The
          // transaction makes both deletions happen together or not at all.
          await db.execute('delete from files where id in (select file_id from patient_documents where name glob ?)', [
            names,
          ]);
          await db.execute('delete from patient_documents where name glob ?', [names]);
        }),
      `${mark}*`,
    );
    return seconds;
  } finally {
    // Runs after a failure too, so the thirty files don't stay in the temporary folder.
    rmSync(folder, { recursive: true });
  }
};

/** Times the documents of the patient who has the most: the list, the next photo, and thirty new ones. */
export const measureDocuments = async (page: Page): Promise<Line[]> => {
  const system = await dataSystemOf(page);
  const read = <Row>(sql: string, parameters: string[] = []) =>
    system.evaluate(({ powersync }, { sql, parameters }) => powersync.getAll<Row>(sql, parameters), {
      sql,
      parameters,
    });
  const [patient] = await read<{ id: string; count: number }>(
    'select patient_profile_id as id, count(*) as count from patient_documents group by 1 order by 2 desc limit 1',
  );
  if (!patient) throw new Error('Nobody has documents');
  // Skips the hundred newest uploaded pictures and starts the viewer at the one after them.
  const [photo] = await read<{ id: string }>(
    `select id from patient_documents where patient_profile_id = ? and mime_type like 'image/%'
    and upload_status = 'succeeded' order by created_at desc limit 1 offset 100`,
    [patient.id],
  );
  await waitForRest(page);
  const queries = [toQuery(createBuildPatientDocumentsQuery(patient.id)(builder))];
  const reading = await measureInPage(system, queries);

  const openings: number[] = [];
  for (let run = 0; run < RUNS; run++) {
    // Loading the patient's page anew takes the documents off the screen, so `fillsWindow` can't
    // be true before the press.
    await page.goto(`/patients/${patient.id}`);
    await page.locator('[data-testid^=treatment-row-]').first().waitFor();
    await waitForRest(page);
    openings.push(
      await timeUntil(page, {
        event: 'click',
        press: () => page.getByTestId('patient-tab-documents').click({ delay: PRESS_MS }),
        isShown: await fillsWindow(page, CELL),
        what: 'The documents of a patient',
      }),
    );
  }
  const address = `/patients/${patient.id}/documents`;
  const turning = await measureTurning(page, `${address}?documentId=${photo?.id}`);
  const adding = await measureAdding(page, address);
  return [
    { name: `reading a patient's ${patient.count} documents`, unit: 'ms', limit: 30, value: reading },
    { name: 'these documents, from the press', unit: 'ms', limit: 150, value: medianOf(openings) },
    { name: 'the next photo', unit: 'ms', limit: 50, value: turning },
    { name: `${PHOTOS} new photos of 4 MB`, unit: 's', limit: 10, value: adding },
  ];
};
