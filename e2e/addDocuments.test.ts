/*
 * Adds pictures to a patient's documents in real browsers, and compares what the pages list with
 * the rows that reach the clinic's server. The tests share one clinic, but each adds a patient of
 * its own, so their lists don't mix. They go from a plain series of files to harder conditions: no
 * network, a power cut, and a tab that closes halfway. Uploads go on after a picture is listed, so
 * the rows on the server are polled rather than read once.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { ANDROID_PHONE } from './support/androidPhone.ts';
import { type Clinic, DESKTOP, openClinic } from './support/clinic.ts';
import { makeFakeCamera } from './support/fakeCamera.ts';
import { makePicture } from './support/makePicture.ts';
import { onlyInChromium } from './support/onlyInChromium.ts';
import { openTab } from './support/openTab.ts';
import { waitForAppCache } from './support/waitForAppCache.ts';

/**
 * Its `args` go to the browser at the assistant's sign-in, so it exists before any test runs. It
 * is removed after the clinic has closed.
 */
const camera = makeFakeCamera();
let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(async () => {
  await clinic.close();
  camera.remove();
});

const addPatient = (first_name: string) => {
  const now = new Date().toISOString();
  const { organization_id } = clinic.memberOf('doctor');
  return clinic.add('patient_profiles', { organization_id, first_name, created_at: now, updated_at: now });
};
const openDocuments = (page: Page, patientId: string) => page.goto(`/patients/${patientId}/documents`);
const documentsOf = (patient_profile_id: string) =>
  clinic.server.services.rows.find('patient_documents', { patient_profile_id });

/** The names of the documents as they are listed, once all their small pictures can be seen. */
const seenOn = (page: Page) =>
  page.getByTestId(/^explorer-item-/).evaluateAll((cells) =>
    cells.map((cell) => {
      const picture = cell.querySelector('img');
      // `naturalWidth` is 0 until a picture has loaded, and stays 0 for a broken one. If only the
      // first of two cells has its picture, this gives its name and 'no picture yet', so a poll
      // for both names goes on.
      return picture?.naturalWidth ? cell.textContent : 'no picture yet';
    }),
  );

it('adds a series of photos in its order, leaves out files of other kinds, and shows it to a colleague', async () => {
  const patient = addPatient('سلسلة');
  const [rana, samer] = await Promise.all([clinic.signIn('owner', DESKTOP), clinic.signIn('doctor', DESKTOP)]);
  // Both pages are open before a file is chosen, so the colleague's list has to fill without being
  // opened again.
  await Promise.all([rana, samer].map((page) => openDocuments(page, patient)));

  const names = Array.from({ length: 12 }, (_, index) => `منظر ${index + 1}`);
  // Green runs from 0 to 220 and the height from 400 to 411, so no two pictures are alike.
  const series = names.map((name, index) => makePicture(`${name}.bmp`, [200, index * 20, 90], 600, 400 + index));
  // The wait starts before the click: the event could otherwise pass before anybody listens. It is
  // awaited only afterwards.
  const chooser = rana.waitForEvent('filechooser');
  await rana.getByTestId('add-first-documents').click();
  // The last three must be left out: a video, a web page under the name and type of a JPEG, and a
  // PDF of no bytes.
  await (await chooser).setFiles([
    ...series,
    { name: 'film.mp4', mimeType: 'video/mp4', buffer: Buffer.from('film') },
    { name: 'page.jpg', mimeType: 'image/jpeg', buffer: Buffer.from('<!doctype html><script>alert(1)</script>') },
    { name: 'empty.pdf', mimeType: 'application/pdf', buffer: Buffer.alloc(0) },
  ]);
  const sheet = rana.getByTestId('skipped-files');
  await expect.poll(() => sheet.getByRole('listitem').count()).toBe(3);
  await rana.getByTestId('skipped-files-confirm').click();
  // The list leaves out '.bmp' and keeps the order of choosing. Sorted as text, number 10 would
  // come before number 2.
  for (const page of [rana, samer]) await expect.poll(() => seenOn(page)).toEqual(names);
  // Twelve rows and no more: the files that were left out have no row on the server either.
  await expect
    .poll(() => documentsOf(patient).map(({ upload_status }) => upload_status))
    .toEqual(names.map(() => 'succeeded'));
  expect(clinic.faults).toEqual([]);
});

it('photographs without a network, one after the other, and loses none of them', async () => {
  const patient = addPatient('كاميرا');
  const page = await clinic.firstSignIn('assistant', { ...ANDROID_PHONE, args: camera.args });
  await openDocuments(page, patient);
  await page.getByTestId('photograph-first-document').waitFor();
  // The page is reloaded below while the server is down, so the application must be in the cache
  // before the server stops.
  await waitForAppCache(page);
  await clinic.server.stop();

  await page.getByTestId('photograph-first-document').click();
  await page.getByRole('button', { name: 'السماح للكاميرا' }).click();
  // The count reads 'one photo', then 'two photos'. Waiting for it keeps the second press from
  // coming before the first photo is counted.
  for (const said of ['صورة واحدة', 'صورتان']) {
    await page.getByTestId('take-photo').click();
    await expect.poll(() => page.getByTestId('photo-count').textContent()).toBe(said);
  }
  await page.getByTestId('photos-done').click();
  const photos = [expect.stringMatching(/^photo-/), expect.stringMatching(/^photo-/)];
  await expect.poll(() => seenOn(page)).toEqual(photos);
  // The server is still stopped, so both photos must come from what this browser has kept.
  await page.reload();
  await expect.poll(() => seenOn(page)).toEqual(photos);

  await clinic.server.restart();
  await expect
    .poll(() => documentsOf(patient).map(({ upload_status }) => upload_status))
    .toEqual(['succeeded', 'succeeded']);
  expect(clinic.faults).toEqual([]);
});

onlyInChromium('sends an X-ray that was added right after the first sign-in, and just before a power cut', async () => {
  const patient = addPatient('انقطاع');
  const page = await clinic.firstSignIn('doctor', DESKTOP);
  await openDocuments(page, patient);
  // What browsers note without waiting for the disk is lost with the power: here, that the X-ray is to be sent.
  await page.evaluate(() => {
    const { put } = IDBObjectStore.prototype;
    IDBObjectStore.prototype.put = function (value, key) {
      // For the 'transfers' store, a read takes the place of the write. The caller still gets a
      // request that completes, and goes on as if the note were kept. Other stores write as usual.
      return this.name === 'transfers' ? (this.getKey('') as IDBRequest) : put.call(this, value, key);
    };
  });
  const chooser = page.waitForEvent('filechooser');
  await page.getByTestId('add-first-documents').click();
  await (await chooser).setFiles(makePicture('أشعة.bmp', [90, 90, 90], 60, 40));
  await expect.poll(() => seenOn(page)).toEqual(['أشعة']);
  const reopen = await clinic.cutOff(page);

  const later = await reopen();
  // And all small values, as who has signed in.
  await later.goto('/manifest.json');
  await later.evaluate(() => localStorage.clear());
  await clinic.signInOn(later, 'doctor');
  await expect.poll(() => documentsOf(patient).map(({ upload_status }) => upload_status)).toEqual(['succeeded']);
  expect(clinic.faults).toEqual([]);
});

it('names the photos that were not added when a tab has crashed, but none that another one is adding', async () => {
  const patient = addPatient('مقطوعة');
  const page = await clinic.signIn('owner', DESKTOP);
  const other = await openTab(page);
  await openDocuments(page, patient);
  // After two photos, the browser takes for ever.
  await page.evaluate(() => {
    const decode = createImageBitmap;
    let left = 2;
    // `left` is 2, then 1, then 0: two pictures are decoded, and from the third on the promise
    // never settles.
    window.createImageBitmap = ((picture: Blob) =>
      left-- > 0 ? decode(picture) : new Promise(() => {})) as typeof createImageBitmap;
  });
  const names = ['a.bmp', 'b.bmp', 'c.bmp', 'd.bmp', 'e.bmp', 'f.bmp'];
  const chooser = page.waitForEvent('filechooser');
  await page.getByTestId('add-first-documents').click();
  await (await chooser).setFiles(names.map((name) => makePicture(name, [200, 90, 90], 60, 40)));
  // Two rows mean that a.bmp and b.bmp are through, and that the other four are still to come.
  await expect.poll(() => documentsOf(patient).length).toBe(2);

  await other.reload();
  // Now the other tab knows of the photos, and waits to see what becomes of them.
  await other.waitForFunction(async () =>
    (await navigator.locks.query()).pending?.some(({ name }) => name?.startsWith('adding-')),
  );
  const notice = other.getByTestId('interrupted-files');
  // While the first tab lives, its files are still being added, so nothing may be reported yet.
  expect(await notice.count()).toBe(0);
  await page.close();
  // Six were chosen and two added, which leaves the four (٤) that the notice counts.
  await notice.getByText('مقطوعة قبل أن تكتمل، ولم يُضَف ٤ ملفات').waitFor();
  expect(await notice.textContent()).not.toContain('a.bmp');
  await notice.getByText('حسنًا').click();
  await notice.waitFor({ state: 'detached' });
  expect(clinic.faults).toEqual([]);
});
