/*
 * Stores an HTML page as a patient's PDF document, opens it from the viewer and checks that it is
 * downloaded instead of run. The helper copies the rows of an existing consent form, so that the
 * disguised file differs from a real one in little more than its content, id, name and size. The
 * test then expects a popup that closes again and a download with the page's exact text.
 */
import { randomUUID } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, DESKTOP, openClinic } from './support/clinic.ts';

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

/**
 * If this page ran in the popup, its script would raise an alert through the window that opened
 * it. It is plain ASCII, so its `length` is also its size in bytes.
 */
const PAGE = '<!doctype html><script>opener?.alert("runs")</script>';

/** Puts a page into the clinic as a patient's PDF file, as whoever sends it can. */
const addDisguisedPage = async (name: string) => {
  const { rows, objects } = clinic.server.services;
  const [consent] = rows.find('patient_documents', { name: 'موافقة خطّية.pdf' });
  const file = rows.read('files', String(consent?.file_id));
  if (!consent || !file) throw new Error('The demonstration has no consent form');
  const id = randomUUID();
  const size_bytes = PAGE.length;
  // The new id also replaces the old one in the path, so the upload doesn't overwrite the consent
  // form's own content.
  const disguised = { ...file, id, size_bytes, storage_path: String(file.storage_path).replace(file.id, id) };
  await objects.put(disguised, Buffer.from(PAGE), 'application/pdf');
  clinic.write('files', id, disguised);
  const documentId = clinic.add('patient_documents', { ...consent, name, file_id: id, size_bytes });
  return { documentId, address: `/patients/${consent.patient_profile_id}/documents?documentId=${documentId}` };
};

it('never runs a page that passes for a PDF file: it is saved under its name', async () => {
  const { documentId, address } = await addDisguisedPage('تقرير المخبر.pdf');
  const rana = await clinic.signIn('owner', DESKTOP);
  // The browser without a window has no viewer for PDF files.
  await rana.addInitScript(() => Object.defineProperty(navigator, 'pdfViewerEnabled', { get: () => true }));
  await rana.goto(address);
  const [tab, saved] = await Promise.all([
    rana.waitForEvent('popup'),
    rana.waitForEvent('download'),
    rana.getByTestId(`viewer-no-preview-${documentId}`).getByTestId('viewer-no-preview-open').click(),
  ]);
  expect(saved.suggestedFilename()).toBe('تقرير المخبر.pdf');
  expect(readFileSync(await saved.path(), 'utf8')).toBe(PAGE);
  await expect.poll(() => tab.isClosed()).toBe(true);
  expect(clinic.faults).toEqual([]);
});
