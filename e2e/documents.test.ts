/*
 * Exercises a patient's documents from three signed-in pages: the owner's phone with a fake
 * camera, a doctor's computer and an assistant's computer. The pages are opened once and shared,
 * while each test adds a patient of its own, so documents and counts don't mix between tests. Rows
 * are written straight to the server, or files are offered in the page as a user would, and the
 * result is then read from the screen, the stored rows or both.
 */
import { MINUTE_MS } from '@quorvelane/domain/durations';
import type { Page } from 'playwright-core';
import sharp from 'sharp';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { ANDROID_PHONE } from './support/androidPhone.ts';
import { type Clinic, DESKTOP, openClinic } from './support/clinic.ts';
import { makeFakeCamera } from './support/fakeCamera.ts';
import { middleOf } from './support/middleOf.ts';
import { waitForAppCache } from './support/waitForAppCache.ts';

const camera = makeFakeCamera();

let clinic: Clinic;
let phone: Page;
let samer: Page;
let huda: Page;
beforeAll(async () => {
  clinic = await openClinic();
  [phone, samer, huda] = await Promise.all([
    clinic.signIn('owner', { ...ANDROID_PHONE, args: camera.args }),
    clinic.signIn('doctor', DESKTOP),
    clinic.signIn('assistant', DESKTOP),
  ]);
  // As phones do, and browsers of computers don't: it opens the system's camera.
  await phone.addInitScript(() => Object.defineProperty(HTMLInputElement.prototype, 'capture', { value: '' }));
});
afterAll(async () => {
  await clinic.close();
  camera.remove();
});

/**
 * A larger number is an earlier time, which lets callers fix the order of documents:
 * `minutesAgo(2)` is older than `minutesAgo(1)`.
 */
const minutesAgo = (minutes: number) => new Date(Date.now() - minutes * MINUTE_MS).toISOString();

const addPatient = (first_name: string) => {
  const { organization_id } = clinic.memberOf('doctor');
  const times = { created_at: minutesAgo(0), updated_at: minutesAgo(0) };
  return clinic.add('patient_profiles', { organization_id, first_name, ...times });
};

/**
 * `more` is spread last, so it can override the defaults, such as `upload_status: 'queued'` or an
 * older `created_at`.
 */
const addDocument = (patient_profile_id: string, name: string, more: object = {}) => {
  const times = { created_at: minutesAgo(0), updated_at: minutesAgo(0) };
  const document = { patient_profile_id, name, mime_type: 'application/pdf', upload_status: 'succeeded' };
  return clinic.add('patient_documents', { ...document, ...times, ...more });
};

/** The stored document of a patient by its name, with its file. */
const storedDocument = (patientId: string, name: string) => {
  const { rows } = clinic.server.services;
  const document = rows.find('patient_documents', { patient_profile_id: patientId, name })[0];
  // Gives undefined once the row is gone, which the tests poll for after a deletion. The file is
  // looked up separately and may be missing while the document is there.
  return document && { ...document, file: rows.read('files', String(document.file_id)) };
};

const openDocuments = async (page: Page, patientId: string) => {
  await page.goto(`/patients/${patientId}/documents`);
  await page.getByRole('tab', { name: 'الوثائق', selected: true }).waitFor();
};

/**
 * The match is exact because names can contain one another; the name on the button has no
 * extension, unlike the stored one.
 */
const documentOf = (page: Page, name: string) =>
  page.getByTestId(/^explorer-item-/).getByRole('button', { name, exact: true });

/** How wide the picture is that the viewer shows. */
const shownWidth = (page: Page) =>
  page
    .getByTestId('documents-gallery')
    .locator('img')
    .evaluateAll((pictures) => Math.max(...pictures.map((picture) => (picture as HTMLImageElement).naturalWidth)));

/**
 * A `File` can't be handed to the page through `evaluate`, so its bytes travel as base64 text and
 * the file is built there.
 */
type Offered = { name: string; type: string; base64: string };

/** Drops files on the tab or pastes them, as the browser reports it. */
const offer = (page: Page, how: 'drop' | 'paste', files: readonly Offered[]) =>
  page.getByTestId('documents-tab').evaluate(
    (zone, { how, files }) => {
      const transfer = new DataTransfer();
      for (const { name, type, base64 } of files) {
        // `atob` gives one character for each byte, with a code from 0 to 255, so the codes are
        // the bytes.
        const bytes = Uint8Array.from(atob(base64), (character) => character.charCodeAt(0));
        transfer.items.add(new File([bytes], name, { type }));
      }
      // Bubbling lets a listener on an element further up hear the event too, and `cancelable`
      // lets `preventDefault` take effect, as with real drops and pastes.
      const options = { bubbles: true, cancelable: true };
      const event =
        how === 'drop'
          ? new DragEvent('drop', { ...options, dataTransfer: transfer })
          : new ClipboardEvent('paste', { ...options, clipboardData: transfer });
      zone.dispatchEvent(event);
    },
    { how, files },
  );

/**
 * The height is three quarters of the width: 1600 gives 1600 × 1200, and 60 gives 60 × 45.
 */
const makePhoto = (width: number) =>
  sharp({ create: { width, height: Math.round(width * 0.75), channels: 3, background: '#c86470' } })
    .jpeg()
    .toBuffer();

it('takes dropped and pasted files, and lets the keyboard rename, select and delete them', async () => {
  const patientId = addPatient('نور');
  await openDocuments(samer, patientId);
  await samer.getByTestId('add-first-documents').waitFor();
  const base64 = (await makePhoto(60)).toString('base64');
  const photos = Array.from({ length: 10 }, (_, index) => ({ name: `صورة ${index}.jpg`, type: 'image/jpeg', base64 }));
  // These carry the same JPEG bytes as the photos, so they can be told apart only by name and
  // type.
  const others = [
    { name: 'فيلم.mp4', type: 'video/mp4', base64 },
    { name: 'برنامج.exe', type: 'application/x-msdownload', base64 },
  ];
  // Twelve files are dropped: the ten photos are added, and the other two are listed as skipped.
  await offer(samer, 'drop', [...photos, ...others]);
  const skipped = samer.getByTestId('skipped-files');
  for (const { name } of others) await skipped.getByText(name).waitFor();
  await samer.getByTestId('skipped-files-confirm').click();
  const count = samer.getByTestId('documents-count');
  await expect.poll(() => count.textContent()).toBe('١٠ ملفات');
  await skipped.waitFor({ state: 'detached' });
  await offer(samer, 'paste', [{ name: 'لقطة.png', type: 'image/png', base64 }]);
  await expect.poll(() => count.textContent()).toBe('١١ ملفًا');

  const { keyboard } = samer;
  await documentOf(samer, 'لقطة').focus();
  await keyboard.press('Shift+F10');
  await samer.getByRole('menuitem', { name: 'إعادة تسمية' }).press('Enter');
  await samer.getByTestId('document-rename').fill('تقرير');
  await keyboard.press('Enter');
  await documentOf(samer, 'تقرير').waitFor();
  // Only the name without its extension was typed; the stored name keeps `.png`. Waiting for the
  // upload here also shows that renaming didn't keep the file from being sent.
  await expect.poll(() => storedDocument(patientId, 'تقرير.png')?.file?.upload_status).toBe('succeeded');

  // The documents stand in the order in which they were dropped, the pasted one before them.
  await documentOf(samer, 'تقرير').focus();
  // The left arrow leads onward here: from the pasted document to photo 0, then with Shift on to
  // photo 1. That selects 2 of 11, and deleting them leaves 9.
  await keyboard.press('ArrowLeft');
  await keyboard.press('Shift+ArrowLeft');
  await expect.poll(() => count.textContent()).toBe('٢ من ١١ محدد');
  await keyboard.press('Delete');
  await samer.getByTestId('question-dialog').getByRole('button', { name: 'حذف' }).press('Enter');
  await expect.poll(() => count.textContent()).toBe('٩ ملفات');
  for (const gone of ['صورة 0.jpg', 'صورة 1.jpg'])
    await expect.poll(() => storedDocument(patientId, gone)).toBeUndefined();
  // Photo 2 is the neighbour of the last selected one, so it would be the first to go if the
  // selection reached too far.
  expect(storedDocument(patientId, 'صورة 2.jpg')).toBeDefined();
  expect(clinic.faults).toEqual([]);
});

it('goes on to the next document when somebody deletes the one that is shown, and lets nothing archived be changed', async () => {
  const patientId = addPatient('هالة');
  const names = ['أولى', 'ثانية', 'ثالثة'];
  // Each name is a minute older than the one before it, so the third document follows the second
  // when the second is deleted.
  for (const [index, name] of names.entries()) addDocument(patientId, name, { created_at: minutesAgo(index) });
  await Promise.all([openDocuments(phone, patientId), openDocuments(samer, patientId)]);
  const title = phone.getByTestId('viewer-toolbar');
  await documentOf(phone, 'ثانية').click();
  await title.getByText('ثانية').waitFor();

  // Presses the key but doesn't answer the question that may follow. The caller does that, since
  // no question is awaited once the patient is archived.
  const remove = async (name: string) => {
    await documentOf(samer, name).focus();
    await samer.keyboard.press('Delete');
  };
  await remove('ثانية');
  await samer.getByTestId('question-dialog').getByRole('button', { name: 'حذف' }).click();
  await title.getByText('ثالثة').waitFor();
  // The document stands in the address, a moment after it is shown.
  await phone.waitForURL((address) => address.search.includes(String(storedDocument(patientId, 'ثالثة')?.id)));
  await phone.reload();
  await title.getByText('ثالثة').waitFor();
  await phone.getByTestId('viewer-close').click();

  const { rows } = clinic.server.services;
  // The row is written whole, so its present values are spread in first and only `archived_at`
  // changes.
  clinic.write('patient_profiles', patientId, {
    ...rows.read('patient_profiles', patientId),
    archived_at: minutesAgo(0),
  });
  // Once the button for adding is gone, both pages know of the archiving. Without this wait, the
  // attempts below could still meet a patient who can be changed.
  for (const page of [phone, samer]) await page.getByTestId('add-documents').waitFor({ state: 'detached' });
  const base64 = (await makePhoto(60)).toString('base64');
  for (const how of ['drop', 'paste'] as const)
    await offer(samer, how, [{ name: 'متأخرة.jpg', type: 'image/jpeg', base64 }]);
  await remove('ثالثة');
  await documentOf(samer, 'ثالثة').press('Shift+F10');
  // The menu must be open before its entries are counted; a count of 0 would otherwise also hold
  // for a menu that hasn't appeared.
  await samer.getByRole('menuitem', { name: 'فتح' }).waitFor();
  for (const name of ['حذف', 'إعادة تسمية']) expect(await samer.getByRole('menuitem', { name }).count()).toBe(0);
  // Three documents less the one deleted before the archiving make two: the late files weren't
  // added, and the third document wasn't removed.
  expect(await samer.getByTestId('documents-count').textContent()).toBe('ملفان');
  expect(clinic.faults).toEqual([]);
});

it('opens a document by a tap on its name, and only selects it while documents are being selected', async () => {
  const patientId = addPatient('سلمى');
  addDocument(patientId, 'تقرير');
  addDocument(patientId, 'رسالة', { upload_status: 'queued' });
  await openDocuments(phone, patientId);
  // Taps the middle of the words by coordinates instead of clicking a button, so the touch goes to
  // whatever lies there, as a finger's would.
  const press = async (text: string) => {
    const words = phone.getByTestId('patient-documents').getByText(text, { exact: true });
    await words.waitFor();
    const { x, y } = await middleOf(words);
    await phone.touchscreen.tap(x, y);
  };
  const title = phone.getByTestId('viewer-toolbar');
  for (const view of ['list', 'grid']) {
    await phone.getByTestId(`documents-view-${view}`).click();
    await press('تقرير');
    await title.getByText('تقرير').waitFor();
    await phone.getByTestId('viewer-close').click();
    await title.waitFor({ state: 'detached' });
  }
  // This is the notice on the document whose upload is still queued. A tap on it must open that
  // document just as a tap on a name does.
  await press('بانتظار رفع الملف من جهاز آخر');
  await title.getByText('رسالة').waitFor();
  await phone.getByTestId('viewer-close').click();
  await title.waitFor({ state: 'detached' });

  await phone.getByTestId('documents-options').click();
  await phone.getByRole('menuitem', { name: 'تحديد ملفات' }).click();
  // The button for adding disappears when selecting begins, so the next tap can't come too early
  // and open the document.
  await phone.getByTestId('add-documents').waitFor({ state: 'detached' });
  await press('تقرير');
  await expect.poll(() => phone.getByTestId('documents-count').textContent()).toBe('١ من ٢ محدد');
  expect(clinic.faults).toEqual([]);
});

it("explains to an assistant why she can't delete a document of a colleague's treatment", async () => {
  const patientId = addPatient('رشا');
  const [service] = clinic.server.services.rows.find('treatment_types', {});
  // The treatment is assigned to the doctor, which makes its document a colleague's for the
  // assistant; the second document below belongs to no treatment.
  const treatment_id = clinic.add('treatments', {
    patient_profile_id: patientId,
    treatment_type_id: service?.id,
    assigned_organization_member_id: clinic.memberOf('doctor').id,
    amount: 100,
    currency: 'USD',
    created_at: minutesAgo(1),
    updated_at: minutesAgo(1),
  });
  addDocument(patientId, 'أشعة', { treatment_id });
  addDocument(patientId, 'رسالة');
  await openDocuments(huda, patientId);
  await documentOf(huda, 'رسالة').waitFor();
  await documentOf(huda, 'أشعة').focus();
  // Selects both documents, of which one may not be deleted, hence the 1 in the answer.
  await huda.keyboard.press('ControlOrMeta+a');
  await huda.keyboard.press('Delete');
  const answer = huda.getByTestId('question-dialog');
  await answer.getByText('لا يمكنك حذف 1 من الملفات المحددة').waitFor();
  // The locator would fail if it matched several buttons, so this also shows that the dialog
  // offers a single one and no way to delete.
  await answer.getByRole('button').click();
  await huda.keyboard.press('Escape');
  // The plain count shows that the selection is cleared and that both documents are still there.
  await expect.poll(() => huda.getByTestId('documents-count').textContent()).toBe('ملفان');

  // The treatment's own page has only its documents, at both of its addresses.
  for (const address of [`/treatments/${treatment_id}`, `/patients/${patientId}/treatments/${treatment_id}`]) {
    await huda.goto(`${address}/documents`);
    // Waiting for the treatment's own document first gives the list time to load; the 0 on the
    // next line would otherwise pass on an empty page.
    await documentOf(huda, 'أشعة').waitFor();
    expect(await documentOf(huda, 'رسالة').count()).toBe(0);
  }
  expect(clinic.faults).toEqual([]);
});

it('keeps a photo that was taken without a network, and shows it to a colleague later', async () => {
  const patientId = addPatient('لمى');
  await Promise.all([openDocuments(phone, patientId), openDocuments(huda, patientId)]);
  await huda.getByText('لا وثائق لهذا المريض').waitFor();
  // The phone is reloaded below while the server is stopped, so the app must already be in its
  // cache.
  await waitForAppCache(phone);
  await clinic.server.stop();

  // The listener is set up before the click, because a file chooser that opens earlier would be
  // missed.
  const asked = phone.waitForEvent('filechooser');
  await phone.getByTestId('photograph-first-document').click();
  const buffer = await makePhoto(1600);
  await (await asked).setFiles({ name: 'السن ٣٦.jpg', mimeType: 'image/jpeg', buffer });
  await documentOf(phone, 'السن ٣٦').waitFor();
  await phone.reload();
  await documentOf(phone, 'السن ٣٦').click();
  // The full width of 1600 after a reload without the server shows that the phone kept the photo
  // itself, not just a smaller copy.
  await expect.poll(() => shownWidth(phone)).toBe(1600);

  await clinic.server.restart();
  await documentOf(huda, 'السن ٣٦').click();
  await expect.poll(() => shownWidth(huda)).toBeGreaterThan(220);
  // The stored size equals that of the photo as it was taken, so the file was sent at its original
  // size in bytes.
  expect(storedDocument(patientId, 'السن ٣٦.jpg')?.file).toMatchObject({
    upload_status: 'succeeded',
    size_bytes: buffer.length,
  });
  expect(clinic.faults).toEqual([]);
});
