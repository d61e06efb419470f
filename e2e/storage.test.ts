/*
 * Checks that freeing storage in one tab removes only downloaded files that the server can give
 * again, and that other tabs notice. The test prepares three files on one device: a photo that may
 * go, a document that is kept offline, and a file that was not sent yet. After the button is
 * pressed, it asks the document engine which of them are still here, and then opens the photo
 * again.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, DESKTOP, openClinic } from './support/clinic.ts';
import { dataSystemOf } from './support/dataSystemOf.ts';
import { pickFile, sendFile } from './support/sendFile.ts';

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

const FREED = 'مستندات المرضى (محفوظة مؤقتاً)';
const KEPT = 'مستندات المرضى (متاحة دون إنترنت)';

const openStorage = async (page: Page) => {
  await page.goto('/settings/storage');
  await page.getByText(FREED).waitFor();
};

it('frees downloaded photos for all tabs, and fetches them again when opened; kept and unsent ones stay', async () => {
  const first = await clinic.signIn('owner', DESKTOP);
  const { rows } = clinic.server.services;
  const [photo] = rows.find('patient_documents', { name: 'إطباق أمامي.jpg' });
  const address = `/patients/${photo?.patient_profile_id}/documents?documentId=${photo?.id}`;
  const others = rows.find('patient_documents', { mime_type: 'application/pdf' });
  const [opened, kept] = [photo, others[0]].map((document) => String(document?.file_id)) as [string, string];
  const system = await dataSystemOf(first);
  await system.evaluate(
    async (system, { opened, kept }) => {
      const engine = await system.ensureDocuments();
      await Promise.all([opened, kept].map(engine.ensureLocalBytes));
      await engine.setKeptOffline(kept, true);
      // Pauses the uploads before the file below is added, so that it stays unsent and the device
      // has its only copy.
      await engine.pauseAll('upload');
    },
    { opened, kept },
  );
  const unsent = await sendFile(first, await pickFile(first, 1000));
  const second = await first.context().newPage();
  await Promise.all([first, second].map(openStorage));

  await first.getByTestId('storage-evict-button').first().click();
  await first.getByRole('button', { name: 'إفراغ', exact: true }).click();
  await first.getByText(/^تم تحرير .* من هذا الجهاز\.$/).waitFor();
  // The button was pressed in the first tab only. The second must drop the entry by itself, and go
  // on showing the kept documents.
  await second.getByText(FREED).waitFor({ state: 'detached' });
  await second.getByText(KEPT).waitFor();
  const isHere = await (await dataSystemOf(first)).evaluate(
    async (system, ids) => {
      const { cachedUri } = await system.ensureDocuments();
      return (await Promise.all(ids.map(cachedUri))).map(Boolean);
    },
    [opened, kept, unsent],
  );
  // In the order of the ids: the photo is gone, the kept document and the unsent file are still
  // here.
  expect(isHere).toEqual([false, true, true]);

  await second.goto(address);
  // Waits for a fully loaded picture from local bytes. One that is 300 pixels wide or less, such
  // as a small preview, doesn't count.
  await second.waitForFunction(() =>
    [...document.querySelectorAll<HTMLImageElement>('[data-testid="documents-gallery"] img')].some(
      ({ complete, src, naturalWidth }) => complete && src.startsWith('blob:') && naturalWidth > 300,
    ),
  );
  expect(clinic.faults).toEqual([]);
});
