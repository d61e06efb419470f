/*
 * Drives the patient form as a user would, by typing, clicking and pressing keys, and then reads
 * the clinic's tables to see what was stored. Each test opens a clinic of its own, which renders
 * the form, records tracked events and can refuse permissions. Saving is asynchronous, so most
 * tests wait for `onClose` before they read the tables. Where a colleague's change matters, the
 * test writes to the database itself and calls `sync` for the open form to notice.
 */
import { act, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { LocaleProvider } from '#/library/locale/LocaleProvider';
import { openTestClinic } from '#test/openTestClinic';
import { FillOutPatientFormModal, fillOutPatientForm } from './fillOutPatientForm';
import { PatientRecordFormLayer } from './PatientRecordFormLayer';
import type { PatientRecord } from './patientRecord';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
});
afterEach(() => clinic.close());

/**
 * Reads the whole table without a filter. As `toMatchObject` also compares the length of arrays, a
 * patient who was stored twice fails the test.
 */
const patients = () => clinic.db.selectFrom('patient_profiles').selectAll().execute();
const events = () => clinic.track.mock.calls.map(([name]) => name);

it('tidies the typed values, and saves once on a double click', async () => {
  const onClose = vi.fn();
  const user = await clinic.show(<PatientRecordFormLayer isOpen onClose={onClose} />);
  await user.type(screen.getByTestId('patient-first-name'), '  سلمى   نور ');
  // Two numbers in one field, in different digits, which the event below counts as 2.
  await user.type(screen.getByTestId('patient-phone-0'), '٠٩٤٤ ١٢٣ ٤٥٦ / 0933765432');
  await user.type(screen.getByTestId('patient-file-number'), ' ١٠٤٧');
  // The day comes first and the year has two digits: 5 March 1990.
  await user.type(screen.getByTestId('patient-birth-date'), '٥/٣/٩٠');
  await user.dblClick(screen.getByTestId('form-save'));
  await waitFor(() => expect(onClose).toHaveBeenCalledOnce());
  expect(await patients()).toMatchObject([
    { first_name: 'سلمى نور', org_local_id: '1047', date_of_birth: '1990-03-05', gender: null },
  ]);
  expect(clinic.track.mock.calls).toEqual([['patient:created', { patientId: expect.any(String), phoneCount: 2 }]]);
});

it('leads by Tab from field to field, past the buttons that Alt+ArrowDown presses', async () => {
  const user = await clinic.show(<PatientRecordFormLayer isOpen />);
  const altArrow = '{Alt>}{ArrowDown}{/Alt}';
  await user.click(screen.getByTestId('patient-first-name'));
  // The second Tab skips the scanner's button and lands on the phone. Alt+ArrowDown there gives
  // Tab a second phone field to go to, and Enter saves.
  await user.keyboard(`سناء{Tab}القباني{Tab}0933444555${altArrow}{Tab}0944123456{Enter}`);
  await waitFor(async () => expect(await patients()).toMatchObject([{ first_name: 'سناء', last_name: 'القباني' }]));
  const phones = await clinic.db.selectFrom('patient_phone_numbers').select('value').orderBy('value').execute();
  expect(phones.map(({ value }) => value)).toEqual(['+963933444555', '+963944123456']);

  // `isOpen` is fixed, so the form is still there after saving. From a name, the same keys open
  // the scanner.
  await user.click(screen.getByTestId('patient-last-name'));
  await user.keyboard(altArrow);
  await screen.findByTestId('id-card-layer');
});

it('stores what the form of a new patient is opened with, as the number that was searched for', async () => {
  const onClose = vi.fn();
  // A new patient's numbers are given as a list, whereas a stored patient brings them as JSON
  // text, as in the tests below.
  const found = { first_name: 'هدى', phone_numbers: ['0944123456'], label_ids: ['child'] };
  const user = await clinic.show(<PatientRecordFormLayer isOpen onClose={onClose} initialValues={found} />);
  // Who doesn't look types the name again.
  await user.keyboard('هدى{Enter}');
  await waitFor(() => expect(onClose).toHaveBeenCalledOnce());
  const { db } = clinic;
  // Nothing was clicked: the form focuses the first name and selects it, so typing replaces it.
  // Otherwise the name would be stored as 'هدىهدى'.
  expect(await patients()).toMatchObject([{ first_name: 'هدى' }]);
  // Nobody touched the phone field, yet its number is stored, and in international format.
  expect(await db.selectFrom('patient_phone_numbers').select('value').execute()).toEqual([{ value: '+963944123456' }]);
  expect(await db.selectFrom('patient_profile_label_associations').selectAll().execute()).toHaveLength(1);
});

it('stores no amount as the name of a new patient, and keeps a number that is one already', async () => {
  const onClose = vi.fn();
  const user = await clinic.show(<PatientRecordFormLayer isOpen onClose={onClose} />);
  await user.keyboard('27{Enter}');
  await screen.findByText('اكتب الاسم بالحروف');
  // The first name now has letters, so the amount in the last name is what must be refused,
  // although that field is optional.
  await user.keyboard('تالا{Tab}27{Enter}');
  await screen.findByText('اكتب الاسم بالحروف');
  expect(await patients()).toEqual([]);

  // '2' has no letter either, but it is the stored name of a patient with an `id`.
  const huda = { id: 'huda', first_name: 'هدى', last_name: '2' };
  await clinic.insert('patient_profiles', huda);
  await clinic.show(<PatientRecordFormLayer isOpen onClose={onClose} initialValues={huda} />);
  // The first form is still on the screen, so the last address field is the one of this patient.
  await user.type(screen.getAllByTestId('patient-address').at(-1) as HTMLElement, 'حلب{Enter}');
  await waitFor(() => expect(onClose).toHaveBeenCalledOnce());
});

it('keeps the form open when onSave fails, and updates the same patient on the next try', async () => {
  const onClose = vi.fn();
  // Rejects the first call only; the second try succeeds.
  const onSave = vi.fn().mockRejectedValueOnce(new Error('offline'));
  const user = await clinic.show(<PatientRecordFormLayer isOpen onClose={onClose} onSave={onSave} />);
  await user.type(screen.getByTestId('patient-first-name'), 'سلمى');
  await user.click(screen.getByTestId('form-save'));
  // The message must say both that the patient was saved and why the rest failed.
  await screen.findByText(/حُفظ المريض، لكن .*offline/);
  // The focus stays on the button, so the keyboard can try again at once.
  expect(document.activeElement).toBe(screen.getByTestId('form-save'));
  expect(onClose).not.toHaveBeenCalled();
  await user.type(screen.getByTestId('patient-last-name'), 'الخطيب');
  await user.click(screen.getByTestId('form-save'));
  await waitFor(() => expect(onClose).toHaveBeenCalled());
  // One row, not two: the form has to remember the patient it created, or the second try would add
  // another.
  expect(await patients()).toMatchObject([{ first_name: 'سلمى', last_name: 'الخطيب' }]);
  expect(events()).toEqual(['patient:created', 'patient:updated']);
});

it('shows stored numbers in the clinic’s digits, and does not count that as a change', async () => {
  const onClose = vi.fn();
  const patient = { id: 'rana', first_name: 'رنا', org_local_id: '2024/17-B', phone_numbers: '["+963944123456"]' };
  // The locale's `nu-arab` part asks for Arabic-Indic digits.
  const user = await clinic.show(
    <LocaleProvider locale="ar-SY-u-nu-arab">
      <PatientRecordFormLayer isOpen onClose={onClose} initialValues={patient} />
    </LocaleProvider>,
  );
  const shown = ['patient-phone-0', 'patient-file-number'].map((id) => screen.getByTestId<HTMLInputElement>(id).value);
  // Non-breaking spaces: with ordinary ones, right-to-left text would reverse the groups of digits.
  expect(shown).toEqual(['+٩٦٣\u00a0٩٤٤\u00a0١٢٣\u00a0٤٥٦', '٢٠٢٤/١٧-B']);
  // Closing without a question proves that the reformatted numbers don't count as changes; the
  // next test shows the question that a real change brings up.
  await user.click(screen.getByTestId('layer-close-button'));
  await waitFor(() => expect(onClose).toHaveBeenCalled());
});

it('keeps an invalid stored birth date, and asks before changes are discarded', async () => {
  // The 31st of February doesn't exist, yet the form has to cope with a row that holds it.
  await clinic.db
    .insertInto('patient_profiles')
    .values({ id: 'rana', first_name: 'رنا', date_of_birth: '1990-02-31' } as never)
    .execute();
  const onClose = vi.fn();
  // The stored phone isn't a number either, and must not block saving the address.
  const patient = { id: 'rana', first_name: 'رنا', date_of_birth: '1990-02-31', phone_numbers: '["تحويلة 12"]' };
  const user = await clinic.show(<PatientRecordFormLayer isOpen onClose={onClose} initialValues={patient} />);
  await user.type(screen.getByTestId('patient-address'), 'حلب');
  // Two presses before the question appears still ask only once.
  const close = screen.getByTestId('layer-close-button');
  // Both clicks are in one `act`, so the question is rendered only after the second.
  act(() => [close, close].forEach((button) => void button.click()));
  // `findByText` fails if it finds two matches, so this also checks that there is a single
  // question.
  await user.click(await screen.findByText('متابعة التعديل'));
  expect(onClose).not.toHaveBeenCalled();
  await user.click(screen.getByTestId('form-save'));
  await waitFor(() => expect(onClose).toHaveBeenCalled());
  // The address was the only change; the odd date is left as it was.
  expect(await patients()).toMatchObject([{ address: 'حلب', date_of_birth: '1990-02-31' }]);
});

it('names the patients who already have a typed number, and still saves', async () => {
  const at = { organization_id: 'clinic', created_at: '2026-01-01T00:00:00.000Z' };
  await clinic.insert('patient_profiles', { id: 'rana', first_name: 'رنا', org_local_id: '1047', ...at });
  // Has the same phone in another clinic, and so must not be named. `organization_id` follows the
  // spread to override the one in `at`.
  await clinic.insert('patient_profiles', { id: 'elsewhere', first_name: 'هدى', ...at, organization_id: 'other' });
  for (const id of ['rana', 'elsewhere']) {
    await clinic.insert('patient_phone_numbers', { id, patient_profile_id: id, value: '+963944123456' });
  }
  const onClose = vi.fn();
  const user = await clinic.show(<PatientRecordFormLayer isOpen onClose={onClose} />);
  await user.type(screen.getByTestId('patient-first-name'), 'سلمى');
  // One digit short, so nobody is found until the last digit is typed below.
  await user.type(screen.getByTestId('patient-phone-0'), '٠٩٤٤ ١٢٣ ٤٥');
  expect(screen.queryByText('رنا')).toBeNull();
  await user.type(screen.getByTestId('patient-phone-0'), '٦');
  await screen.findByText('رنا');
  await user.type(screen.getByTestId('patient-file-number'), '١٠٤٧');
  // Once below the phone and once below the file number, which matches '1047' though typed in
  // other digits.
  await waitFor(() => expect(screen.getAllByText('رنا')).toHaveLength(2));
  // The names are a warning and not an error, so the form can be saved.
  await user.click(screen.getByTestId('form-save'));
  await waitFor(() => expect(onClose).toHaveBeenCalled());
});

it('offers the consent to reminders even before the clinic sends any', async () => {
  const onClose = vi.fn();
  const user = await clinic.show(<PatientRecordFormLayer isOpen onClose={onClose} />);
  await user.type(screen.getByTestId('patient-first-name'), 'سلمى');
  await user.click(screen.getByTestId('reminder-consent'));
  await user.click(screen.getByTestId('form-save'));
  await waitFor(() => expect(onClose).toHaveBeenCalled());
  // The consent is stored as the time at which it was given, not as a flag.
  expect(await patients()).toMatchObject([{ agreed_to_reminders_at: expect.any(String) }]);
});

it('cannot be saved without the permission', async () => {
  // Without an `id` the form asks for the permission to add; for a stored patient it would ask for
  // the one to edit.
  clinic.refused.add('patients.add');
  await clinic.show(<PatientRecordFormLayer isOpen />);
  expect(screen.getByText('ليس لديك صلاحية لتعديل بيانات المرضى')).toBeTruthy();
  expect(screen.queryByTestId('form-save')).toBeNull();
});

it('keeps the typed values when a colleague archives the patient, and saves them once unarchived', async () => {
  await clinic.db
    .insertInto('patient_profiles')
    .values({ id: 'rana', first_name: 'رنا' } as never)
    .execute();
  const onClose = vi.fn();
  const user = await clinic.show(
    <PatientRecordFormLayer isOpen onClose={onClose} initialValues={{ id: 'rana', first_name: 'رنا' }} />,
  );
  await user.type(screen.getByTestId('patient-address'), 'حلب');
  // Stands for a colleague on another device. No filter is needed, as there is one patient.
  await clinic.db.updateTable('patient_profiles').set({ archived_at: '2026-03-01T10:00:00.000Z' }).execute();
  await clinic.sync();
  await screen.findByText('المريض مُؤرشف. ألغِ أرشفة المريض لتتمكّن من التعديل.');
  // The footer with the save button gives way to the one that restores the patient.
  expect(screen.queryByTestId('form-save')).toBeNull();

  await user.click(screen.getByTestId('patient-unarchive'));
  await clinic.sync();
  await user.click(await screen.findByTestId('form-save'));
  await waitFor(() => expect(onClose).toHaveBeenCalled());
  // The address was typed before the patient was archived, so the form must have stayed mounted
  // throughout.
  expect(await patients()).toMatchObject([{ address: 'حلب', archived_at: null }]);
});

it('resolves to the new patient, with a label created in the form, or to null if closed', async () => {
  const user = await clinic.show(<FillOutPatientFormModal />);
  // The promise is wrapped in an object because an async function that returned it directly would
  // wait for the answer, and `act` would not end before the form is closed.
  const ask = (initialValues?: PatientRecord) => act(async () => ({ answer: fillOutPatientForm({ initialValues }) }));
  const first = await ask({ first_name: 'سلمى' });
  await user.click(await screen.findByTestId('patient-labels'));
  // The spaces around the name are dropped, as the next line looks for 'VIP' alone.
  await user.type(screen.getByTestId('patient-labels-search'), ' VIP {Enter}');
  await screen.findByLabelText('إزالة VIP');
  await user.click(screen.getByTestId('form-save'));
  // The last name was left empty, which the form hands back as '' and not null.
  expect(await first.answer).toEqual({ id: expect.any(String), first_name: 'سلمى', last_name: '' });
  expect(await clinic.db.selectFrom('patient_profile_label_associations').selectAll().execute()).toHaveLength(1);

  // The same mounted modal serves a second request, now without initial values.
  const second = await ask();
  await screen.findByTestId('patient-form');
  await user.keyboard('{Escape}');
  expect(await second.answer).toBeNull();
});
