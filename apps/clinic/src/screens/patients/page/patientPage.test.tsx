/*
 * Tests the embedded page of one patient in a test clinic whose database holds an active patient,
 * an archived one and one of another organization. Most cases open the page with the shared helper
 * and read from the screen which actions, tabs and notices it offers; others book, archive or
 * delete and then check the database, the toasts, the calendar state or the callback that leads to
 * the list. Refused rights and sync states that a case starts from are set before the page opens.
 * After a write, the tests sync before they expect the page to follow.
 */
import { act, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { toasts$ } from '#/components/toast';
import { awaitedQueryOf } from '#/library/data/liveQueryCache';
import { system$ } from '#/library/data/system';
import { EmbeddedAddress } from '#/library/lists/urlState/address';
import { type UserContextValue, UserProvider } from '#/library/user/userContext';
import { createBuildPatientLabWorkQuery } from '#/records/labs/labWorkQueries';
import { calendarWorkspace$, clearWorkspaceFocus } from '#/records/treatments/workspace/calendarWorkspace';
import { openTestClinic } from '#test/openTestClinic';
import { PatientDetailEmbedded } from './PatientDetailEmbedded';

/**
 * Opened anew before a test and closed after it, so that refused rights, a changed status and
 * written rows don't reach the next one.
 */
let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  // Fields that the three patients share. They are spread first, so the fields after them win:
  // `elsewhere` gets the organization `other` in place of `clinic`.
  const patient = { organization_id: 'clinic', first_name: 'رنا', last_name: 'الحلبي', org_local_id: '1047' };
  await clinic.db
    .insertInto('patient_profiles')
    .values([
      { ...patient, id: 'rana' },
      { ...patient, id: 'archived', archived_at: '2026-11-01T08:00:00Z', note: 'حساسية من البنسلين' },
      { ...patient, id: 'elsewhere', organization_id: 'other' },
    ] as never)
    .execute();
  // Just `rana` has a number. That is why the expectations for the archived patient lack `phone`
  // and `whatsapp`, while those for `rana` keep both, even after she is archived.
  await clinic.db
    .insertInto('patient_phone_numbers')
    .values({ id: 'mobile', patient_profile_id: 'rana', value: '+963933123456', order_key: 'a0' } as never)
    .execute();
});
/**
 * Lives outside the tests, so its calls would add up across them; the cleanup below clears them,
 * which `toHaveBeenCalledOnce` depends on.
 */
const leave = vi.fn();
afterEach(() => {
  leave.mockClear();
  return clinic.close();
});

/**
 * Shows the page and passes on what `clinic.show` returns, which the tests use to click.
 */
const open = (patientId: string) =>
  clinic.show(
    <UserProvider value={{ userId: 'me' } as UserContextValue}>
      <EmbeddedAddress>
        <PatientDetailEmbedded patientId={patientId} onBackToList={leave} />
      </EmbeddedAddress>
    </UserProvider>,
  );

/**
 * `offered` filters this list, so its results come in this order whatever the order on the screen.
 * Expected lists must keep the same order, as `toEqual` compares arrays by position.
 */
const controls = [
  'schedule',
  'phone',
  'whatsapp',
  'edit',
  'archive',
  'unarchive',
  'tab-treatments',
  'tab-appointments',
  'tab-transactions',
];
const offered = () => controls.filter((name) => screen.queryByTestId(`patient-${name}`));

// The columns are the end of the test's title, the patient to open, the abilities to refuse, and
// the controls that must remain.
it.each<[string, string, string[], string[]]>([
  [
    'for a patient',
    'rana',
    [],
    ['schedule', 'phone', 'whatsapp', 'edit', 'archive', 'tab-treatments', 'tab-appointments', 'tab-transactions'],
  ],
  ['for an archived patient', 'archived', [], ['unarchive', 'tab-treatments', 'tab-appointments', 'tab-transactions']],
  ['for a patient of another clinic', 'elsewhere', [], []],
  [
    'to a member who sees no treatments',
    'rana',
    ['own_treatments.read', 'non_own_treatments.read_basic'],
    ['schedule', 'phone', 'whatsapp', 'edit', 'archive', 'tab-appointments', 'tab-transactions'],
  ],
  [
    'to a member who sees no appointments',
    'rana',
    ['own_appointments.read', 'non_own_appointments.read_basic'],
    ['schedule', 'phone', 'whatsapp', 'edit', 'archive', 'tab-treatments', 'tab-transactions'],
  ],
  [
    'to a member who reads no money but expenses',
    'rana',
    ['own_transactions.read', 'non_own_transactions.read'],
    ['schedule', 'phone', 'whatsapp', 'edit', 'archive', 'tab-treatments', 'tab-appointments', 'tab-transactions'],
  ],
  [
    'to a member who sees no money',
    'rana',
    ['own_transactions.read', 'non_own_transactions.read', 'org_expenses.read'],
    ['schedule', 'phone', 'whatsapp', 'edit', 'archive', 'tab-treatments', 'tab-appointments'],
  ],
  ['to a member who sees no patients', 'rana', ['patients.view'], []],
])('offers the right actions and tabs %s', async (_case, id, refused, expected) => {
  for (const ability of refused) clinic.refused.add(ability);
  await open(id);
  // An empty list of controls also stands for a patient who isn't shown at all: one of another
  // clinic, or one that the member has no right to view. In these cases the name must be absent
  // too.
  const isFound = expected.length > 0;
  await vi.waitFor(() => expect(Boolean(screen.queryByText('رنا الحلبي'))).toBe(isFound));
  await vi.waitFor(() => expect(offered()).toEqual(expected));
  expect(Boolean(screen.queryByTestId('archived-patient-badge'))).toBe(id === 'archived');
  expect(Boolean(screen.queryByText('حساسية من البنسلين'))).toBe(id === 'archived');
  // The notice belongs to the patient of another clinic. A member without `patients.view` gets
  // neither the patient nor this notice.
  expect(Boolean(screen.queryByTestId('patient-not-found'))).toBe(id === 'elsewhere');
});

it('lists the clinic’s own labels before that of an import', async () => {
  // The label of the import is inserted first, so the order of insertion alone would give the
  // opposite of what is expected.
  for (const [id, name, purpose] of [
    ['import', 'مستورد من جهات الاتصال', 'contact_import'],
    ['own', 'تقويم', null],
  ]) {
    const values = { id, organization_id: 'clinic', label: name, created_by_system_for_purpose: purpose };
    await clinic.db
      .insertInto('patient_profile_labels')
      .values(values as never)
      .execute();
    const link = { id, patient_profile_id: 'rana', patient_profile_label_id: id };
    await clinic.db
      .insertInto('patient_profile_label_associations')
      .values(link as never)
      .execute();
  }
  await open('rana');
  const imported = await screen.findByText('مستورد من جهات الاتصال');
  // The result describes where the argument lies as seen from the node it is called on:
  // `DOCUMENT_POSITION_FOLLOWING` means that the imported label comes after the clinic's own. The
  // exact match also rules out that one contains the other, which would add a further bit.
  const following = screen.getByText('تقويم').compareDocumentPosition(imported);
  expect(following).toBe(Node.DOCUMENT_POSITION_FOLLOWING);
});

it.each([
  ['the device is new', { isFirstSyncCompleted: false }],
  ['the clinic was joined just now', { completeRights: ['another patients.view'] }],
])('calls no patient missing before the clinic is completely synced: %s', async (_case, status) => {
  // Changes the status object in place before the page is opened, so that the page starts out with
  // incomplete data.
  Object.assign(clinic.currentStatus, status);
  await open('elsewhere');
  await screen.findByText('نُحضّر بيانات المريض');
  expect(screen.queryByTestId('patient-not-found')).toBeNull();
});

it('leads to the list when the patient is deleted meanwhile', async () => {
  await open('rana');
  await screen.findByTestId('patient-edit');
  // Deletes the row behind the page's back instead of through a control, as a deletion from
  // elsewhere would. The page must call `onBackToList` by itself and not end on the notice for a
  // missing patient.
  await clinic.db.deleteFrom('patient_profiles').where('id', '=', 'rana').execute();
  await clinic.sync();
  await vi.waitFor(() => expect(leave).toHaveBeenCalled());
  expect(screen.queryByTestId('patient-not-found')).toBeNull();
});

it('books an appointment for the patient of the page, and leads to it in the calendar', async () => {
  const user = await open('rana');
  await user.click(await screen.findByTestId('patient-schedule'));
  const time = await screen.findByTestId<HTMLInputElement>('appointment-time');
  // The form fills in a time without the test typing one. Saving waits for it, since the booking
  // is made from the values the form proposes.
  await vi.waitFor(() => expect(time.value).not.toBe(''));
  await user.click(screen.getByTestId('form-save'));
  await vi.waitFor(async () => {
    const [booked] = await clinic.db.selectFrom('patient_appointments').selectAll().execute();
    expect(booked?.patient_profile_id).toBe('rana');
  });
  // Exactly one toast may be there, and the digit in the pattern makes sure that its text goes on
  // to name something like a time after the colon.
  await vi.waitFor(() =>
    expect(toasts$.peek().map(({ text }) => text)).toEqual([expect.stringMatching(/^حُجز الموعد: .*\d/)]),
  );
  // Runs the toast's action directly, without a click on the screen. It must put both the id and
  // the start of the stored appointment into the calendar's workspace.
  toasts$.peek()[0]?.action?.onPress();
  const [booked] = await clinic.db.selectFrom('patient_appointments').selectAll().execute();
  expect(calendarWorkspace$.peek()).toMatchObject({
    focusedAppointmentId: booked?.id,
    focusedDate: new Date(booked?.starts_at ?? ''),
  });
  // The workspace is state outside the page, so the focus set above would otherwise outlast this
  // test.
  clearWorkspaceFocus();
  await clinic.sync();
  await vi.waitFor(() => expect(screen.getByTestId('patient-tab-appointments').textContent).toBe('المواعيد 1'));
});

it('is read-only as soon as the patient is archived, and still leads back to the list', async () => {
  const user = await open('rana');
  await user.click(await screen.findByTestId('patient-archive'));
  await user.click(await screen.findByRole('button', { name: 'أرشفة' }));
  // Syncs again on each attempt, because the click may return before the archiving is written; a
  // single sync could run too early.
  await vi.waitFor(async () => {
    await clinic.sync();
    expect(screen.queryByTestId('archived-patient-badge')).toBeTruthy();
  });
  // Compared with the active patient, `schedule`, `edit` and `archive` are gone and `unarchive`
  // has come. Calling and the tabs remain.
  expect(offered()).toEqual([
    'phone',
    'whatsapp',
    'unarchive',
    'tab-treatments',
    'tab-appointments',
    'tab-transactions',
  ]);
  await user.click(screen.getByTestId('header-back-button'));
  expect(leave).toHaveBeenCalledOnce();
});

it('reads nothing again when it is drawn again, also once many other patients were opened', async () => {
  // The spy still runs the real `getAll`, so the page gets its data while the calls are recorded.
  const read = vi.spyOn(clinic.powersync, 'getAll');
  // Turns a call with its arguments into text, so that the same statement with other parameters
  // counts as another question.
  const questions = () => read.mock.calls.map((call) => JSON.stringify(call));
  await open('rana');
  await screen.findByTestId('patient-edit');
  // Loads 60 different queries, for the ids `0` to `59`, through the live query cache. This stands
  // in for opening that many patients without drawing their pages.
  for (let other = 0; other < 60; other++) {
    await awaitedQueryOf(system$.peek() as never, createBuildPatientLabWorkQuery(`${other}`)).load();
  }
  // Must be taken before `mockClear`, which empties the recorded calls. The texts are a new array
  // and survive it.
  const before = questions();
  read.mockClear();
  // The changed status makes the page draw again. Questions that were already asked must not be
  // repeated; new ones are allowed.
  await act(async () =>
    clinic.changeStatus({ completeRights: ['clinic patients.view', 'clinic non_own_treatments.read_extra'] }),
  );
  // On a busy computer, the page reads some things for the first time only now.
  expect(questions().filter((question) => before.includes(question))).toEqual([]);
});
