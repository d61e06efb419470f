/*
 * Leaves behind the notes that an application's end would leave, by running the real adding code
 * with an engine that can hang, and checks what the banner says of them. `addTo` begins an adding,
 * `noted` reads the names still standing in `files_being_added`, and `told` reads the alert on the
 * screen. Since notes are written in the background, each test waits for `noted` before it expects
 * anything of the banner.
 */
import { act, cleanup, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { openTestClinic } from '#test/openTestClinic';
import { addPatientDocuments } from './addPatientDocuments';
import InterruptedFilesBanner from './InterruptedFilesBanner';
import { whileAdding } from './interruptions';
import type { UploadedFile } from './UploadedFile';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  await clinic.insert(
    'patient_profiles',
    { id: 'layan', organization_id: 'clinic', first_name: 'ليان', last_name: 'الخطيب' },
    { id: 'samer', organization_id: 'another clinic', first_name: 'سامر' },
  );
});
afterEach(() => clinic.close());

/** Adds photos of which only "a.jpg" arrives, and "damaged.jpg" can't be stored: the others are held up for ever. */
const addTo = (patientId: string, ...names: string[]) => {
  const files = names.map((name) => ({
    id: `${patientId} ${name}`,
    file: { name, uri: name, size: 1, mimeType: 'image/jpeg', letGo: () => {} } as UploadedFile,
  }));
  // No memory size is given, so a single worker takes the files in turn. With `a.jpg`, `b.jpg` and
  // `c.jpg`, the first is added, the second hangs on a promise that never settles, and the third
  // is never begun. Both late names stay noted.
  const stageUpload = async (_id: string, uri: string) => {
    if (uri === 'damaged.jpg') throw new Error('The card was taken out');
    if (uri !== 'a.jpg') await new Promise(() => {});
  };
  const engine = { stageUpload, enqueueUpload: async () => {}, forgetFiles: async () => {} };
  const device = {
    db: clinic.db,
    ensureDocuments: async () => engine,
    getSessionId: async () => 'tablet',
    makeThumbnail: async () => null,
    readTakenAt: async () => null,
  };
  const place = { addingId: patientId, organizationId: 'clinic', patientId, treatmentId: null };
  return addPatientDocuments(device, files, place, () => {});
};
const noted = async () =>
  (await clinic.db.selectFrom('files_being_added').select('name').orderBy('name').execute()).map(({ name }) => name);
/**
 * The directional isolates U+2066 to U+2069 are stripped, so that the expected sentences can be
 * written without these invisible characters.
 */
const told = () => screen.queryByRole('alert')?.textContent?.replace(/[\u2066-\u2069]/g, '');

it('names the files that were not added when the application ended, until that is put away', async () => {
  void addTo('layan', 'a.jpg', 'b.jpg', 'c.jpg');
  void addTo('samer', 'd.jpg');
  // No profile has this id, so the banner clears the note as one of a deleted patient.
  void addTo('deleted meanwhile', 'e.jpg');
  await expect.poll(noted).toEqual(['b.jpg', 'c.jpg', 'd.jpg', 'e.jpg']);

  const user = await clinic.show(<InterruptedFilesBanner />);
  await waitFor(() => expect(told()).toContain('وثائق ليان الخطيب قبل أن تكتمل، ولم يُضَف ملفان: b.jpg، c.jpg'));
  expect(told()).not.toContain('d.jpg');
  await user.click(screen.getByText('حسنًا'));
  await clinic.sync();
  await waitFor(() => expect(told()).toBeUndefined());
  // Those of the user's other clinic are named there.
  expect(await noted()).toEqual(['d.jpg']);
});

it('names also what another tab began to add later, and left out when it was closed', async () => {
  await clinic.show(<InterruptedFilesBanner />);
  void addTo('layan', 'b.jpg');
  await expect.poll(noted).toEqual(['b.jpg']);
  await act(() => clinic.sync());
  await waitFor(() => expect(told()).toContain('b.jpg'));
});

it('names no file that is still being added, or of which the user has heard', async () => {
  // The one rejection reaches the caller, so the adding clears its own notes and leaves nothing
  // for the banner.
  expect(await addTo('layan', 'a.jpg', 'damaged.jpg')).toHaveLength(1);
  expect(await noted()).toEqual([]);
  void whileAdding('layan', () => addTo('layan', 'b.jpg'));
  await expect.poll(noted).toEqual(['b.jpg']);
  await clinic.show(<InterruptedFilesBanner />);
  await act(() => clinic.sync());
  expect(told()).toBeUndefined();
  cleanup();
});
