/*
 * Renders `PatientAppointments` on a test clinic with a database of its own and checks the list,
 * the status menu, and what the page hands to the form and the export. The mocks of those two
 * render nothing and record their props, which the tests then read. Each test begins with one
 * patient, two members and one treatment, and books what it needs. Refused abilities and the sync
 * state are set before the page is opened.
 */
import { HOUR_MS } from '@quorvelane/domain/durations';
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { type ComponentProps, Fragment, type ReactNode, Suspense } from 'react';
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import type { ExportMenuButton } from '#/components/export/ExportMenuButton';
import type { PageList } from '#/components/lists/PageList';
import { today$ } from '#/library/locale/deviceLocale';
import { type UserContextValue, UserProvider } from '#/library/user/userContext';
import { ArchivedPatientScopeView } from '#/records/patients/archive/ArchivedPatientScope';
import { PatientIdProvider } from '#/records/patients/PatientIdProvider';
import { ImpliedContextProvider } from '#/records/treatments/impliedContext';
import { toPlainDate } from '#/utils/plainDates';
import { openTestClinic } from '#test/openTestClinic';
import { PatientAppointments } from './PatientAppointments';

// Without a layout, a virtualized list finds no visible rows.
vi.mock('#/components/lists/PageList', () => ({
  // Renders every row, and keeps the toolbar and the empty state, because tests look for elements
  // in both.
  PageList: ({ rows, keyOf, renderItem, toolbar, ListEmptyComponent }: ComponentProps<typeof PageList>) => (
    <>
      {toolbar}
      {rows.length > 0
        ? rows.map((item, index) => <Fragment key={keyOf(item, index)}>{renderItem({ item, index })}</Fragment>)
        : (ListEmptyComponent as ReactNode)}
    </>
  ),
}));

const form = vi.fn();
// Vitest moves this call above the imports, so the factory may run before `form` exists. Only the
// component uses it, which is rendered later.
vi.mock('../form/AppointmentRecordFormLayer', () => ({
  AppointmentRecordFormLayer: (props: object) => {
    form(props);
    return null;
  },
}));

const exported = vi.fn();
vi.mock('#/components/export/ExportMenuButton', () => ({
  ExportMenuButton: (props: ComponentProps<typeof ExportMenuButton>) => {
    exported(props);
    return null;
  },
}));

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
/**
 * The cast lets one helper write to any table, at the price that the compiler doesn't check the
 * names of tables or columns.
 */
const insert = (table: string, ...rows: object[]) =>
  clinic.db
    .insertInto(table as 'treatments')
    .values(rows as never)
    .execute();
beforeEach(async () => {
  // Without this, a `lastCall` from an earlier test could satisfy an expectation before the page
  // has rendered the form.
  form.mockClear();
  clinic = await openTestClinic();
  await insert('patient_profiles', { id: 'samer', organization_id: 'clinic' });
  // The viewer is user `lina`, whose membership is `me`; appointments refer to the membership, not
  // to the user.
  await insert(
    'user_organization_associations',
    { id: 'me', user_id: 'lina', organization_id: 'clinic', roles: '[]' },
    { id: 'omar-here', user_id: 'omar', organization_id: 'clinic', roles: '[]' },
  );
  await insert('treatments', {
    id: 'crown',
    patient_profile_id: 'samer',
    assigned_organization_member_id: 'omar-here',
  });
  // Vitest runs a function returned from `beforeEach` after the test, which closes the clinic even
  // if the test failed.
  return clinic.close;
});

const hour = (hours: number) => new Date(Date.now() + hours * HOUR_MS).toISOString();
/**
 * `given` is spread last, so a test can override any default, the times included.
 */
const book = (id: string, given: object = {}) =>
  insert('patient_appointments', {
    id,
    patient_profile_id: 'samer',
    starts_at: hour(1),
    ends_at: hour(2),
    status: 'scheduled',
    ...given,
  });

/**
 * With a `treatmentId` the page is opened as within that treatment; without one, as the patient's
 * own page.
 */
const open = (isArchived = false, treatmentId?: string) =>
  clinic.show(
    <UserProvider value={{ userId: 'lina' } as UserContextValue}>
      <PatientIdProvider patientId="samer">
        <ArchivedPatientScopeView isArchived={isArchived}>
          <ImpliedContextProvider treatmentId={treatmentId}>
            <Suspense fallback={null}>
              <PatientAppointments />
            </Suspense>
          </ImpliedContextProvider>
        </ArchivedPatientScopeView>
      </PatientIdProvider>
    </UserProvider>,
  );

const MINE = { assigned_organization_member_id: 'me' };
const THEIRS = { assigned_organization_member_id: 'omar-here' };

// The first two cases refuse the ability for the other kind of appointment, so they fail if the
// page consults the wrong one. The last two show that either a cancelled status or a cancel time
// is enough to remove the menu.
it.each<[string, appointment: object, refused: string[], isArchived: boolean, hasMenu: boolean]>([
  ["the viewer's own appointment", MINE, ['non_own_appointments.edit'], false, true],
  ["a colleague's", THEIRS, ['own_appointments.edit'], false, true],
  ["a colleague's that the viewer may not edit", THEIRS, ['non_own_appointments.edit'], false, false],
  [
    "a colleague's that the viewer may not edit, of an archived patient",
    THEIRS,
    ['non_own_appointments.edit'],
    true,
    false,
  ],
  ['a cancelled one', { ...MINE, status: 'cancelled' }, [], false, false],
  ['one with a cancel time alone', { ...MINE, canceled_at: hour(0) }, [], false, false],
])(
  'opens %s, and offers its status menu only where the status can be changed',
  async (_case, appointment, refused, isArchived, hasMenu) => {
    for (const ability of refused) clinic.refused.add(ability);
    await book('visit', appointment);
    const user = await open(isArchived);
    const block = await screen.findByTestId('appointment-block-visit');
    fireEvent.contextMenu(block);
    // The entry for cancelling stands for the menu as a whole.
    expect(Boolean(screen.queryByText('إلغاء الموعد'))).toBe(hasMenu);
    // Puts the menu away, so that the click after it goes to the block.
    if (hasMenu) await user.keyboard('{Escape}');
    await user.click(block);
    await waitFor(() => expect(form.mock.lastCall?.[0].initialValues.id).toBe('visit'));
  },
);

it('updates the open form when a colleague changes the appointment, and keeps it when they delete it', async () => {
  await book('visit', MINE);
  const user = await open();
  await user.click(await screen.findByTestId('appointment-block-visit'));
  // A function, so that each retry of `waitFor` reads the latest props.
  const notes = () => form.mock.lastCall?.[0].initialValues.notes;
  // Establishes that there are no notes yet; the text awaited below can then only come from the
  // update.
  await waitFor(() => expect(notes()).toBeNull());
  await clinic.db.updateTable('patient_appointments').set({ notes: 'صائم' }).execute();
  await clinic.sync();
  await waitFor(() => expect(notes()).toBe('صائم'));
  await clinic.db.deleteFrom('patient_appointments').execute();
  await clinic.sync();
  // The empty list proves that the deletion has reached the page. Checked earlier, the form's
  // values would say nothing about whether they outlast it.
  await screen.findByText('لا مواعيد لهذا المريض');
  expect(form.mock.lastCall?.[0].initialValues).toMatchObject({ id: 'visit', notes: 'صائم' });
});

it('claims nothing of a treatment that the viewer may not see', async () => {
  // No treatment with this id is inserted, so the appointment refers to one that can't be found.
  await book('visit', { treatment_id: 'not on this device' });
  await open();
  const block = await screen.findByTestId('appointment-block-visit');
  expect(block.textContent).toContain('موعد');
  expect(block.textContent).not.toContain('بدون اسم');
});

it('says how far away an appointment is, also when the page stays open past midnight', async () => {
  const today = today$.peek();
  // `today$` is shared by the whole module, so a changed day would leak into later tests.
  onTestFinished(() => void today$.set(today));
  // A start 24 hours ahead falls on the next day, which is 1 day away. Once `today$` is set to
  // that day, the distance is 0 and the heading changes without the page being opened again.
  await book('visit', { starts_at: hour(24), ends_at: hour(25) });
  await open();
  await screen.findByText('غدًا');
  act(() => today$.set(toPlainDate(new Date(hour(24))).toString()));
  await screen.findByText('اليوم');
});

it("presets a new appointment with the page's treatment and its doctor, but exports all appointments of the patient", async () => {
  await book('for the crown', { treatment_id: 'crown' });
  await book('for nothing');
  const user = await open(false, 'crown');
  // Two appointments are booked, but only the one for the treatment is counted here.
  expect((await screen.findByTestId('appointment-count')).textContent).toBe('موعد واحد');
  await user.click(screen.getByTestId('add-appointment-button'));
  await waitFor(() =>
    expect(form.mock.lastCall?.[0]).toMatchObject({
      initialValues: {
        patient_profile_id: 'samer',
        treatment_id: 'crown',
        assigned_organization_member_id: 'omar-here',
      },
      readOnlyFields: { patient_profile_id: 'hidden', treatment_id: 'hidden' },
    }),
  );
  // Both appointments are exported, the one without a treatment included.
  expect(await exported.mock.lastCall?.[0].fetchRows()).toHaveLength(2);
});

// A button for the first appointment is missing only where both abilities to add are refused; an
// unfinished download doesn't remove it.
it.each<[string, refused: string[], isSynced: boolean, text: string, canAdd: boolean]>([
  ['the patient has none', [], true, 'لا مواعيد لهذا المريض', true],
  [
    'the member may add none',
    ['own_appointments.add', 'non_own_appointments.add'],
    true,
    'لا مواعيد لهذا المريض',
    false,
  ],
  ['the member sees only their own', ['non_own_appointments.read_basic'], true, 'لا مواعيد لك مع هذا المريض', true],
  ['they are still being downloaded', [], false, 'نُحضّر بيانات المواعيد', true],
])('explains an empty list when %s', async (_case, refused, isSynced, text, canAdd) => {
  for (const ability of refused) clinic.refused.add(ability);
  clinic.currentStatus.isFirstSyncCompleted = isSynced;
  await open();
  await screen.findByText(text);
  expect(Boolean(screen.queryByTestId('add-first-appointment'))).toBe(canAdd);
  // An empty list has no count at all, rather than one of zero.
  expect(screen.queryByTestId('appointment-count')).toBeNull();
});
