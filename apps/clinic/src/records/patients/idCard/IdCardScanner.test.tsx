/*
 * Drives the scanner through the real patient form, with the picture picker replaced by a mock
 * that decides which codes are found. Each test opens a fresh clinic, opens the scanner from the
 * form and then chooses pictures. The outcomes are read from the message, the form and the
 * database.
 */
import { act, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { openTestClinic } from '#test/openTestClinic';
import { PatientRecordFormLayer } from '../form/PatientRecordFormLayer';

/**
 * vi.mock is moved above the imports, so the function it refers to is created with vi.hoisted to
 * exist by then.
 */
const pickCodes = vi.hoisted(() => vi.fn());
// The rest of the camera module stays real, including the check for support that open relies on.
vi.mock('#/device/camera', async (importOriginal) => ({
  ...(await importOriginal<object>()),
  useCodePicker: () => ({ pickCodes, view: null }),
}));

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
});
afterEach(() => clinic.close());

/** Opens the scanner in a patient's form, on a device without a supported camera. */
const open = async () => {
  const initialValues = { first_name: 'سلمى', last_name: 'الخطيب', address: 'حلب' };
  const user = await clinic.show(<PatientRecordFormLayer isOpen initialValues={initialValues} />);
  await user.click(screen.getByTestId('patient-scan-id'));
  expect(screen.getByText('متصفحك لا يدعم مسح الباركود')).toBeTruthy();
  return { user, choose: () => user.click(screen.getByTestId('id-card-image')) };
};

it('says why a picture cannot be used', async () => {
  const { choose } = await open();
  const outcome = () => screen.queryByTestId('id-card-outcome')?.textContent;

  // Null is not an empty list: it shows no message, whereas [] below is reported as a picture
  // without a barcode.
  pickCodes.mockResolvedValueOnce(null);
  await choose();
  expect(outcome()).toBeUndefined();
  pickCodes.mockResolvedValueOnce([]);
  await choose();
  await waitFor(() => expect(outcome()).toContain('لم يتم العثور على باركود'));
  pickCodes.mockRejectedValueOnce(new Error('No picture'));
  await choose();
  await waitFor(() => expect(outcome()).toContain('خطأ غير معروف'));
  // Without a separator this is one field, fewer than the six a card needs, so it is refused as
  // foreign.
  pickCodes.mockResolvedValueOnce(['a parcel']);
  await choose();
  await waitFor(() => expect(outcome()).toContain('ليس باركود بطاقة هوية سورية'));
});

it('ignores a picture that is read only after the scanner was closed', async () => {
  const { user, choose } = await open();
  let finish: (codes: string[]) => void = () => {};
  // The promise stays pending until the test calls finish, so the layer can be closed while the
  // picture is being read.
  pickCodes.mockReturnValueOnce(new Promise<string[]>((resolve) => (finish = resolve)));
  await choose();
  await user.keyboard('{Escape}');
  await waitFor(() => expect(screen.queryByTestId('id-card-layer')).toBeNull());
  // Five separators make six fields, so this would pass as a card and replace the first name if it
  // were still read.
  await act(async () => finish(['too late#####']));
  expect(screen.getByTestId<HTMLInputElement>('patient-first-name').value).toBe('سلمى');
});

it('fills the form from a picture, and keeps the fields that the card leaves empty', async () => {
  const { user, choose } = await open();
  // The first code is refused and reading goes on to the second. Its family name and place of
  // birth are empty, so the form's last name and address must survive.
  pickCodes.mockResolvedValueOnce(['a parcel', 'نور الهدى####31-2-1990#1#']);
  await choose();
  await waitFor(() => expect(screen.queryByTestId('id-card-layer')).toBeNull());
  // Comparing the whole list of calls shows that the refused code was not tracked.
  expect(clinic.track.mock.calls).toEqual([['patient:id_scanned', { method: 'image' }]]);

  await user.click(screen.getByTestId('form-save'));
  await waitFor(async () =>
    expect(await clinic.db.selectFrom('patient_profiles').selectAll().execute()).toMatchObject([
      { first_name: 'نور الهدى', last_name: 'الخطيب', address: 'حلب', date_of_birth: '1990-02-31' },
    ]),
  );
});
