/*
 * Runs the whole appointment form against a test database, from opening it to the rows that are
 * stored afterwards. Each test starts with two patients, two doctors and one treatment, and opens
 * the form through `Page`, which plays the part of the page around it. Input goes through the
 * visible fields, and results are mostly read from the database once `onSaved` was called. Changes
 * by colleagues are imitated by writing to the database, by handing the form a new row, or both.
 * Rights are taken away by adding them to `clinic.refused`.
 */
import { HOUR_MS } from '@quorvelane/domain/durations';
import type { PermissionChecker } from '@quorvelane/domain/permissions';
import type { StoredRow } from '@quorvelane/domain/tables';
import { act, screen, waitFor } from '@testing-library/react';
import { type ComponentProps, useState } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { REQUIRED_ERROR } from '#/components/forms/validators';
import { questions$ } from '#/device/alert/questions';
import { readMinute } from '#/library/locale/deviceLocale';
import { PermissionCheckerContext } from '#/library/permissions/permissionChecker';
import { type UserContextValue, UserProvider } from '#/library/user/userContext';
import { pause } from '#/utils/pause';
import { addMember } from '#test/addMember';
import { openTestClinic } from '#test/openTestClinic';
import { APPOINTMENT_GONE_ERROR } from '../writes/appointmentGoneError';
import { AppointmentRecordFormLayer } from './AppointmentRecordFormLayer';

// Vitest moves this above the imports, so the form's lists are loaded with the substitute from the
// start.
vi.mock('@legendapp/list/react-native', () => import('#test/legendList'));

type Row = Partial<StoredRow<'patient_appointments'>>;
type Props = ComponentProps<typeof AppointmentRecordFormLayer>;

let clinic: Awaited<ReturnType<typeof openTestClinic>>;

/**
 * Reads the stored rows rather than the screen, so a test sees what was really written.
 */
const appointments = () => clinic.db.selectFrom('patient_appointments').selectAll().execute();

const of = { organization_id: 'clinic' };
beforeEach(async () => {
  // Storage of the browser outlasts a single test, and one test must not find what another left
  // there.
  localStorage.clear();
  clinic = await openTestClinic();
  await clinic.insert(
    'patient_profiles',
    { ...of, id: 'samer', first_name: 'سامر' },
    { ...of, id: 'rana', first_name: 'رنا' },
  );
  for (const [user_id, first_name] of [
    ['lina', 'لينا'],
    ['omar', 'عمر'],
  ]) {
    await clinic.insert('user_profiles', { id: `${user_id}-profile`, user_id, first_name });
    // Memberships get the prefix `m-`. Appointments name their doctor by this id, not by the id of
    // the user.
    await clinic.insert('user_organization_associations', { ...of, id: `m-${user_id}`, user_id, roles: '["doctor"]' });
  }
  await clinic.insert('treatment_types', { ...of, id: 'root', name: 'علاج عصب' });
  // The only treatment belongs to samer, so it no longer fits once rana is chosen as the patient.
  await clinic.insert('treatments', { id: 't1', patient_profile_id: 'samer', treatment_type_id: 'root' });
});
// The open questions are shared by the whole module. One left unanswered would otherwise still be
// there in the next test.
afterEach(async () => {
  await clinic.close();
  questions$.set([]);
});

/**
 * The viewer is lina, a doctor. The cast is needed because only these three members of the checker
 * are given.
 */
const lina = { memberId: 'm-lina', roles: ['doctor'], can: () => true } as unknown as PermissionChecker;
const onClose = vi.fn();
const onSaved = vi.fn();
let setStoredRow: (row: Row) => void;

/** Like real pages, keeps the layer mounted and hands it the row as it is stored now, which `setStoredRow` replaces. */
function Page({ first, ...props }: { first: Row } & Omit<Props, 'initialValues'>) {
  // `first` counts only for the first render. After that, the row changes through `setStoredRow`
  // alone.
  const [row, setRow] = useState(first);
  const [isOpen, setIsOpen] = useState(true);
  setStoredRow = setRow;
  const close = () => {
    setIsOpen(false);
    onClose();
  };
  return (
    <AppointmentRecordFormLayer {...props} isOpen={isOpen} onClose={close} onSaved={onSaved} initialValues={row} />
  );
}
const open = (first: Row, props?: Omit<Props, 'initialValues'>) => {
  // Both mocks are shared by the tests, so their calls are counted anew from each opening.
  onClose.mockReset();
  onSaved.mockReset();
  return clinic.show(
    <UserProvider value={{ userId: 'lina' } as UserContextValue}>
      <PermissionCheckerContext value={lina}>
        <Page first={first} {...props} />
      </PermissionCheckerContext>
    </UserProvider>,
  );
};
type User = Awaited<ReturnType<typeof open>>;

/**
 * The times are built in the zone of the machine, as typed ones are read, so 10:00 in a field is
 * 10:00 here wherever the tests run. The month counts from zero: this is 5 January, far enough
 * ahead not to be past.
 */
const STORED = {
  id: 'a1',
  patient_profile_id: 'samer',
  treatment_id: 't1',
  starts_at: new Date(2040, 0, 5, 10).toISOString(),
  ends_at: new Date(2040, 0, 5, 11).toISOString(),
  status: 'scheduled',
  notes: 'دفعة أولى',
  assigned_organization_member_id: 'm-lina',
} satisfies Row;
/**
 * The row goes into the database as well as into the form, since saving changes the stored row and
 * fails if there is none.
 */
const openStored = async (props?: Omit<Props, 'initialValues'>) => {
  await clinic.insert('patient_appointments', STORED);
  return open(STORED, props);
};

const field = (name: string) => screen.getByTestId<HTMLInputElement>(`appointment-${name}`);
/**
 * Typing alone would add to what the field holds, so it is cleared first. An empty text leaves it
 * cleared.
 */
const retype = async (user: User, name: string, text: string) => {
  await user.clear(field(name));
  if (text) await user.type(field(name), text);
};
/**
 * Resolves after the click, not after the write. Tests wait for `onSaved` before they look at the
 * rows.
 */
const save = (user: User) => user.click(screen.getByTestId('form-save'));

const openNew = () => open({ patient_profile_id: 'samer' }, { readOnlyFields: { patient_profile_id: 'hidden' } });

it('books an hour at the first free time', async () => {
  // The minute that has just begun is free, too.
  const minute = readMinute();
  const user = await openNew();
  // The free time is filled in only after the form has opened. Saving before that would meet an
  // empty time.
  await waitFor(() => expect(field('time').value).not.toBe(''));
  await save(user);
  await waitFor(() => expect(onSaved).toHaveBeenCalledOnce());
  const [first] = await appointments();
  expect(first).toMatchObject({ patient_profile_id: 'samer', status: 'scheduled' });
  expect(Date.parse(first?.starts_at ?? '')).toBeGreaterThanOrEqual(minute);
  expect(Date.parse(first?.ends_at ?? '') - Date.parse(first?.starts_at ?? '')).toBe(HOUR_MS);
});

it('tells members who book only for themselves that the appointment will be theirs', async () => {
  clinic.refused.add('non_own_appointments.add');
  // Another doctor is handed in on purpose: the viewer may book only for herself, so the stored
  // appointment must still be hers.
  const user = await open({ patient_profile_id: 'samer', assigned_organization_member_id: 'm-omar' });
  await screen.findByRole('dialog', { name: 'موعد جديد في جدولك' });
  await waitFor(() => expect(field('time').value).not.toBe(''));
  await save(user);
  await waitFor(() => expect(onSaved).toHaveBeenCalledOnce());
  expect(await appointments()).toMatchObject([{ assigned_organization_member_id: 'm-lina' }]);
});

it('begins at the doctor where the page around it tells the patient and the treatment', async () => {
  const given = { patient_profile_id: 'samer', treatment_id: 't1' };
  await open(given, { readOnlyFields: { patient_profile_id: 'hidden', treatment_id: 'hidden' } });
  // Patient and treatment are hidden, which makes the doctor the first field that is drawn.
  await waitFor(() => expect(document.activeElement).toBe(field('doctor')));
});

it('begins at the date for a doctor who books only for himself, in a clinic without chairs', async () => {
  clinic.refused.add('non_own_appointments.add');
  const given = { patient_profile_id: 'samer', treatment_id: 't1' };
  await open(given, { readOnlyFields: { patient_profile_id: 'hidden', treatment_id: 'hidden' } });
  // The doctor's field is left out for want of rights, and the chair's because none were added to
  // the clinic. The focus therefore passes both and lands on the date.
  await waitFor(() => expect(document.activeElement).toBe(field('date')));
});

// An empty field for the hours counts as zero. With 45 minutes, a visit at 10:30 ends at 11:15 in
// both cases.
it.each(['0', ''])('books the time and the duration that are entered, with "%s" as hours', async (hours) => {
  const user = await openNew();
  await waitFor(() => expect(field('time').value).not.toBe(''));
  // The day comes before the month: this is 5 January.
  await retype(user, 'date', '5/1/2040');
  await retype(user, 'time', '10:30');
  await retype(user, 'hours', hours);
  await retype(user, 'minutes', '45');
  await save(user);
  await waitFor(() => expect(onSaved).toHaveBeenCalledOnce());
  expect((await appointments())[0]).toMatchObject({
    starts_at: new Date(2040, 0, 5, 10, 30).toISOString(),
    ends_at: new Date(2040, 0, 5, 11, 15).toISOString(),
    assigned_organization_member_id: 'm-lina',
  });
});

it('moves a visit to the time that is typed after a click into its field, and never keeps the former in silence', async () => {
  const user = await openStored();
  const startOf = async () => (await appointments())[0]?.starts_at;
  await user.click(field('time'));
  await waitFor(() => expect(field('time').selectionEnd).toBe(field('time').value.length));
  // End gives up the selection made by the click, so 11 is added to the time that is there. The
  // result is no time, and must be refused instead of saving the former one.
  await user.keyboard('{End}11{Enter}');
  await screen.findByText('لا يوجد تاريخ أو وقت كهذا');
  // An emptied field is an error of its own, and doesn't fall back to the stored time either.
  await user.clear(field('time'));
  await user.keyboard('{Enter}');
  await screen.findByText('يجب تحديد وقت البدء');
  expect(onSaved).not.toHaveBeenCalled();
  expect(await startOf()).toBe(STORED.starts_at);

  await user.keyboard('10:15');
  await user.click(field('date'));
  await user.click(field('time'));
  // Coming back selects the text again. Only then does 11 replace 10:15 instead of being added to
  // it.
  await waitFor(() => expect(field('time').selectionStart).toBe(0));
  await user.keyboard('11{Enter}');
  await waitFor(() => expect(onSaved).toHaveBeenCalledOnce());
  expect(await startOf()).toBe(new Date(2040, 0, 5, 11).toISOString());
});

it('does not save by Enter before a new conflict warning could be read', async () => {
  await clinic.insert('patient_appointments', STORED);
  const user = await open({ patient_profile_id: 'samer' });
  await waitFor(() => expect(field('time').value).not.toBe(''));
  await retype(user, 'date', '5/1/2040');
  // Samer already has a visit from 10:00 to 11:00 on that day. Enter follows the last digit at
  // once, before the warning is on the screen.
  await retype(user, 'time', '10:30{Enter}');
  await screen.findByTestId('conflict-warnings');
  // Gives a save that was merely delayed the time to arrive. Without it, the count could be right
  // only because it was taken too early. The second Enter then saves, since a warning doesn't
  // forbid it.
  await pause(1100);
  expect(await appointments()).toHaveLength(1);
  await user.type(field('time'), '{Enter}');
  await waitFor(() => expect(onSaved).toHaveBeenCalledOnce());
  expect(await appointments()).toHaveLength(2);
});

it('writes only what was changed here, and shows what colleagues change meanwhile', async () => {
  const user = await openStored();
  await retype(user, 'notes', '');
  const moved = { starts_at: new Date(2040, 0, 6, 12).toISOString(), ends_at: new Date(2040, 0, 6, 13).toISOString() };
  // The colleague's change reaches the database and the form alike. The time was not touched here
  // and follows it, while the emptied notes stay empty.
  await clinic.db.updateTable('patient_appointments').set(moved).execute();
  act(() => setStoredRow({ ...STORED, ...moved }));
  await waitFor(() => expect(field('time').value).toContain('12:00'));
  expect(field('notes').value).toBe('');
  await save(user);
  await waitFor(() => expect(onSaved).toHaveBeenCalledOnce());
  // The new time survives the save, so the former one was not written back. Empty notes are stored
  // as null.
  expect(await appointments()).toMatchObject([{ ...moved, notes: null, treatment_id: 't1' }]);
});

it('keeps an edited time on its day when a colleague moves the appointment to another', async () => {
  const user = await openStored();
  await retype(user, 'time', '15:00');
  // Only the form learns of the move to 6 January. The time typed here was meant for the 5th, and
  // 15:00 on the 6th would be a start that nobody chose.
  act(() => setStoredRow({ ...STORED, starts_at: new Date(2040, 0, 6, 10).toISOString() }));
  await save(user);
  await waitFor(() => expect(onSaved).toHaveBeenCalledOnce());
  expect(await appointments()).toMatchObject([{ starts_at: new Date(2040, 0, 5, 15).toISOString() }]);
});

it('clears the treatment when another patient is chosen', async () => {
  const user = await openStored();
  await user.click(field('patient'));
  const search = await screen.findByTestId('appointment-patient-search');
  // The arrow counts from the highlighted option, so the highlight must have settled before the
  // key is pressed. One step up from there is the other patient.
  await waitFor(() => expect(search.getAttribute('aria-activedescendant')).toMatch(/-2$/));
  await user.keyboard('{ArrowUp}{Enter}');
  await waitFor(() => expect(field('patient').textContent).toBe('رنا'));
  await save(user);
  await waitFor(() => expect(onSaved).toHaveBeenCalledOnce());
  expect(await appointments()).toMatchObject([{ patient_profile_id: 'rana', treatment_id: null }]);
});

it('leaves a treatment as it is that its reader may not see, and gives it back to its patient', async () => {
  // No treatment has this id. As the right to read others' treatments is refused too, the form
  // can't call it deleted and says that it is unavailable.
  const row = { ...STORED, treatment_id: 'hidden' };
  await clinic.insert('patient_appointments', row);
  clinic.refused.add('non_own_treatments.read_basic');
  const user = await open(row);
  await waitFor(() => expect(field('treatment').textContent).toBe('(غير متاح لك)'));
  expect(screen.queryByTestId('appointment-treatment-clear')).toBeNull();
  expect(field('treatment').getAttribute('aria-disabled')).toBe('true');
  // Leads to another patient and back. Returning to samer must bring back the treatment that the
  // form could not even show.
  for (const id of ['rana', 'samer']) {
    await user.click(field('patient'));
    await user.click(await screen.findByTestId(`appointment-patient-option-${id}`));
  }
  await retype(user, 'notes', 'تأخّر');
  await save(user);
  await waitFor(() => expect(onSaved).toHaveBeenCalledOnce());
  expect(await appointments()).toMatchObject([{ ...row, notes: 'تأخّر' }]);
});

it('takes another treatment in place of one that was deleted without a network', async () => {
  // The id is missing here as well, but the viewer may read treatments, so the form reports a
  // deleted one and lets it be replaced.
  const row = { ...STORED, treatment_id: 'deleted' };
  await clinic.insert('patient_appointments', row);
  const user = await open(row);
  await waitFor(() => expect(field('treatment').textContent).toBe('(معالجة محذوفة)'));
  await user.click(field('treatment'));
  await user.click(await screen.findByTestId('appointment-treatment-option-t1'));
  await save(user);
  await waitFor(() => expect(onSaved).toHaveBeenCalledOnce());
  expect(await appointments()).toMatchObject([{ treatment_id: 't1' }]);
});

it('says why an appointment was not saved, and gives back what was entered', async () => {
  const user = await openStored();
  await retype(user, 'notes', 'بعد الأشعة');
  // The appointment disappears while it is edited, and the page then hands over a row without an
  // id.
  await clinic.db.deleteFrom('patient_appointments').execute();
  act(() => setStoredRow({ patient_profile_id: 'samer' }));
  await save(user);
  // Checked without waiting: the form closes at once, and the failure is told only afterwards.
  expect(onClose).toHaveBeenCalledOnce();
  await screen.findByText(APPOINTMENT_GONE_ERROR);
  expect(onSaved).not.toHaveBeenCalled();
  // With the row back in place, the second save has something to change and succeeds with the
  // notes typed before.
  await clinic.insert('patient_appointments', STORED);
  await user.click(screen.getByRole('button', { name: 'العودة إلى ما أدخلته' }));
  await waitFor(() => expect(field('notes').value).toBe('بعد الأشعة'));
  await save(user);
  await waitFor(() => expect(onSaved).toHaveBeenCalledOnce());
  expect(await appointments()).toMatchObject([{ notes: 'بعد الأشعة' }]);
});

it('takes no patient of another clinic', async () => {
  await clinic.insert('patient_profiles', { id: 'huda', organization_id: 'other', first_name: 'هدى' });
  const user = await open({ patient_profile_id: 'huda' }, { readOnlyFields: { patient_profile_id: 'hidden' } });
  // The page asks for a hidden field, yet it is shown, and empty, because this patient is not
  // accepted. Otherwise the error about it would have no place.
  await waitFor(() => expect(field('patient').textContent).toBe('ابحث عن المريض'));
  await save(user);
  await screen.findByText(REQUIRED_ERROR);
  expect(await appointments()).toEqual([]);
});

it('lets an appointment of an archived patient only be cancelled and deleted', async () => {
  // Archived before the form opens, which makes the fields read-only and removes the button for
  // saving. The status menu still works.
  await clinic.db
    .updateTable('patient_profiles')
    .set({ archived_at: '2026-01-01' })
    .where('id', '=', 'samer')
    .execute();
  const user = await openStored();
  await waitFor(() => expect(screen.queryByTestId('form-save')).toBeNull());
  expect(field('notes').readOnly).toBe(true);
  await user.click(screen.getByTestId('appointment-status-menu-trigger'));
  await screen.findByTestId('cancel-appointment');
  await user.click(screen.getByTestId('delete-appointment'));
  await user.click(await screen.findByRole('button', { name: 'حذف الموعد' }));
  await waitFor(() => expect(onClose).toHaveBeenCalledOnce());
  expect(await appointments()).toEqual([]);
  expect(clinic.track).toHaveBeenCalledWith('appointment:deleted', { appointmentId: 'a1' });
});

it('offers only doctors for whom the member may save', async () => {
  clinic.refused.add('own_appointments.add');
  const user = await open({ patient_profile_id: 'samer' });
  // Nobody has been chosen yet: the form itself has picked omar, the only one left for whom the
  // member may save.
  await waitFor(() => expect(field('doctor').textContent).toContain('عمر'));
  await user.click(field('doctor'));
  // The list must be open before a name can be missing from it.
  await screen.findByTestId('appointment-doctor-search');
  expect(screen.queryByText('لينا')).toBeNull();
});

it('names those doctors first who are free at that time, and says why the others are not', async () => {
  // This doctor has left but is still assigned to the stored appointment, and so remains in the
  // list.
  await addMember(clinic.db, { id: 'm-adam', first_name: 'آدم', disabled_at: '2040-01-01' });
  await addMember(clinic.db, { id: 'm-huda', first_name: 'هدى' });
  const row = { ...STORED, assigned_organization_member_id: 'm-adam' };
  // The same hour with another patient makes lina busy, and the blocked time below does so for
  // omar. Only huda is free.
  const others = { ...STORED, id: 'a2', patient_profile_id: 'rana', assigned_organization_member_id: 'm-lina' };
  await clinic.insert('patient_appointments', row, others);
  const { starts_at, ends_at } = STORED;
  await clinic.insert('member_blocked_times', { ...of, id: 'leave', member_id: 'm-omar', starts_at, ends_at });
  const user = await open(row);
  await screen.findByText(/^غادر هذا الطبيب العيادة/);
  await user.click(field('doctor'));
  const offered = () => screen.getAllByRole('option').map(({ textContent }) => textContent);
  // After the choice of no doctor comes the free one, without a note, and then the others with
  // their reasons. Each text is matched in part, so an option may hold more than that.
  const notes = ['دون طبيب', 'هدى', 'آدمغادر العيادة', 'عمرغياب', 'ليناموعد آخر'];
  await waitFor(() => expect(offered()).toEqual(notes.map((text) => expect.stringContaining(text))));
});

it('does not let members delete an appointment just because they choose themselves as its doctor', async () => {
  clinic.refused.add('non_own_appointments.delete');
  // The stored doctor is omar. Choosing lina in the form changes nothing about whose appointment
  // would be deleted, so the refusal must stand.
  const row = { ...STORED, assigned_organization_member_id: 'm-omar' };
  await clinic.insert('patient_appointments', row);
  const user = await open(row);
  await user.click(field('doctor'));
  await user.type(await screen.findByTestId('appointment-doctor-search'), 'لينا');
  await user.keyboard('{Enter}');
  await waitFor(() => expect(field('doctor').textContent).toContain('لينا'));
  await user.click(screen.getByTestId('appointment-status-menu-trigger'));
  await user.click(await screen.findByTestId('delete-appointment'));
  // One button: a refusal instead of a confirmation.
  await waitFor(() => expect(questions$.get()).toMatchObject([{ buttons: [{ text: 'حسناً' }] }]));
});

it('adds a patient who is missing, by the name that was looked for', async () => {
  const user = await open({});
  await user.click(field('patient'));
  // The spaces are uneven on purpose. The first word becomes the first name, and the rest becomes
  // the last name with single spaces between its words.
  await user.type(await screen.findByTestId('appointment-patient-search'), ' سلمى  نور   الحسن');
  await user.keyboard('{Enter}');
  const named = (part: string) => screen.getByTestId<HTMLInputElement>(`patient-${part}-name`).value;
  await waitFor(() => expect(named('first')).toBe('سلمى'));
  expect(named('last')).toBe('نور الحسن');
  // The form for the patient lies over that of the appointment, and both have a button for saving.
  // The last one belongs to the patient.
  await user.click(screen.getAllByTestId('form-save').at(-1) as HTMLElement);
  await waitFor(() => expect(field('patient').textContent).toBe('سلمى نور الحسن'));
});
