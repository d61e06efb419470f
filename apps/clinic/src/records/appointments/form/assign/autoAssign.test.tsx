/*
 * Tests how AutoAssignDoctor and AutoAssignChair together fill in the doctor and the chair of an
 * appointment form, on top of a test clinic's database. Each test starts from the members, chairs
 * and remembered chairs that beforeEach stores. A test mounts the form with open, changes fields
 * with choose and waits with holds until doctor and chair are as expected. Both helpers reach the
 * form through a shared variable that is set while Companions renders, so open has to come first.
 */
import { act, screen, waitFor } from '@testing-library/react';
import type { FormApi } from 'final-form';
import { useForm } from 'react-final-form';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { EnhancedForm, type FormValues } from '#/components/forms/fieldKit/EnhancedForm';
import { Text } from '#/components/Text';
import { type UserContextValue, UserProvider } from '#/library/user/userContext';
import { useAssignedDoctorsList } from '#/records/team/useAssignedDoctorsList';
import { pause } from '#/utils/pause';
import { addMember } from '#test/addMember';
import { openTestClinic } from '#test/openTestClinic';
import { AutoAssignChair } from './AutoAssignChair';
import { AutoAssignDoctor } from './AutoAssignDoctor';
import { createAppointmentFormStorage, rememberChairForDoctor } from './chairMemory';

const DOCTOR = 'assigned_organization_member_id';
const CHAIR = 'assigned_chair_id';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
/**
 * Part of the storage key of the remembered chairs. A new id for each test keeps the chairs of one
 * test out of the next.
 */
let userId: string;
/**
 * Adds an active doctor unless told otherwise; left gives the member a disabled_at date, and
 * Companions asks for the list without disabled members.
 */
const addDoctor = (id: string, created_at: string, { roles = ['doctor'], left = false } = {}) =>
  addMember(clinic.db, { id, created_at, roles, disabled_at: left ? '2026-01-01T00:00:00.000Z' : null });
beforeEach(async () => {
  clinic = await openTestClinic();
  userId = crypto.randomUUID();
  // The oldest owner of all, but disabled: a case that expects rana fails if members who have left
  // are still considered.
  await addDoctor('founder', '2019-01-01', { roles: ['owner', 'doctor'], left: true });
  // Older than rana but no owner, so age alone would pick adam where the tests expect rana.
  await addDoctor('adam', '2020-01-01');
  await addDoctor('rana', '2021-01-01', { roles: ['owner', 'doctor'] });
  await addDoctor('lina', '2022-01-01');
  for (const id of ['one', 'two', 'archived']) {
    const archived_at = id === 'archived' ? '2026-01-01T00:00:00.000Z' : null;
    await clinic.db
      .insertInto('chairs')
      .values({ id, name: id, organization_id: 'clinic', archived_at } as never)
      .execute();
  }
  // The same userId goes into the UserProvider in open, so these entries belong to the user for
  // whom the form is shown.
  const storage = createAppointmentFormStorage(userId);
  // The chair last used by lina is the archived one: it is remembered, yet the tests expect her to
  // get no chair.
  const lastChairs = { rana: 'one', adam: 'two', lina: 'archived' };
  for (const [doctor, chair] of Object.entries(lastChairs)) await rememberChairForDoctor(storage, doctor, chair);
});
afterEach(() => clinic.close());

let form: FormApi<FormValues>;
type Viewer = { viewerMemberId?: string; canAssignOthers?: boolean };
/**
 * The default viewer, huda, is none of the doctors added above, so a test has to name another
 * viewer to see the form prefer the viewer.
 */
const Companions = ({ viewerMemberId = 'huda', canAssignOthers = true }: Viewer) => {
  form = useForm();
  const doctors = useAssignedDoctorsList({ excludeDisabled: true });
  const isLoading = doctors.loadingState === 'loading';
  return (
    <>
      <AutoAssignDoctor
        doctors={doctors.items}
        isLoadingDoctors={isLoading}
        viewerMemberId={viewerMemberId}
        canAssignOthers={canAssignOthers}
      />
      <AutoAssignChair />
      {!isLoading && <Text>ready</Text>}
    </>
  );
};

const open = async (initialValues: FormValues, viewer: Viewer = {}) => {
  await clinic.show(
    <UserProvider value={{ userId } as UserContextValue}>
      <EnhancedForm initialValues={initialValues} onSubmit={() => {}}>
        <Companions {...viewer} />
      </EnhancedForm>
    </UserProvider>,
  );
  // The text appears once the list of doctors has loaded. Doctor and chair may be filled in later
  // still, which is why holds waits for them.
  await screen.findByText('ready');
};
const choose = (name: string, value: string | null) => act(async () => form.change(name, value));
/**
 * Compares both fields at once and treats undefined as null. It passes as soon as the values
 * match, so by itself it can't show that they will stay that way.
 */
const holds = (doctor: string | null, chair: string | null) =>
  waitFor(() => {
    const values = form.getState().values;
    expect([values[DOCTOR] ?? null, values[CHAIR] ?? null]).toEqual([doctor, chair]);
  });

// Each row gives the case, the initial values, the viewer, and the doctor and chair expected. In
// the last two rows the id marks a stored appointment: adam keeps the stored chair one, and gets
// his remembered chair two only where none is stored.
it.each<[string, FormValues, Viewer, string, string | null]>([
  ['the oldest owner who is still there, at their last chair', {}, {}, 'rana', 'one'],
  ['nobody who has left, though the treatment was theirs', { [DOCTOR]: 'founder' }, {}, 'rana', 'one'],
  ['the member, who is a doctor', {}, { viewerMemberId: 'adam' }, 'adam', 'two'],
  ['no chair that the clinic no longer uses', {}, { viewerMemberId: 'lina' }, 'lina', null],
  [
    'oneself, where one books for nobody else',
    { [DOCTOR]: 'rana' },
    { viewerMemberId: 'adam', canAssignOthers: false },
    'adam',
    'two',
  ],
  ['the stored doctor and chair', { id: 'stored', [DOCTOR]: 'adam', [CHAIR]: 'one' }, {}, 'adam', 'one'],
  ["the stored doctor's last chair where none is stored", { id: 'stored', [DOCTOR]: 'adam' }, {}, 'adam', 'two'],
])('opens with %s', async (_case, initialValues, viewer, doctor, chair) => {
  await open(initialValues, viewer);
  await holds(doctor, chair);
});

it('changes the chair with the doctor, until somebody chooses a chair', async () => {
  await open({});
  await holds('rana', 'one');
  await choose(DOCTOR, 'adam');
  await holds('adam', 'two');
  await choose(DOCTOR, 'lina');
  // The chair is emptied here: adam's chair two must not stay behind when lina has no usable chair
  // of her own.
  await holds('lina', null);
  await choose(DOCTOR, 'rana');
  await holds('rana', 'one');
  await choose(DOCTOR, null);
  await holds(null, null);
  // From here on the chair is somebody's choice. Choosing rana would otherwise bring chair one,
  // and removing her would empty the field, but two stays through both.
  await choose(CHAIR, 'two');
  await choose(DOCTOR, 'rana');
  await choose(DOCTOR, null);
  await holds(null, 'two');
});

it('changes the doctor with the treatment, until somebody chooses a doctor', async () => {
  // Maps treatments to their doctors. The one called older belongs to founder, who has left, so
  // choosing it leads back to the default, rana.
  const doctorOf = { implant: 'adam', crown: 'lina', older: 'founder' };
  for (const [id, assigned_organization_member_id] of Object.entries(doctorOf)) {
    await clinic.db
      .insertInto('treatments')
      .values({ id, assigned_organization_member_id } as never)
      .execute();
  }
  await open({});
  await holds('rana', 'one');
  await choose('treatment_id', 'implant');
  await holds('adam', 'two');
  await choose('treatment_id', 'older');
  await holds('rana', 'one');
  await choose('treatment_id', 'crown');
  await holds('lina', null);
  await choose('treatment_id', null);
  await holds('rana', 'one');
  // A doctor chosen by hand outranks the treatment: implant belongs to adam, yet lina has to stay.
  await choose(DOCTOR, 'lina');
  await choose('treatment_id', 'implant');
  // By now, the doctor would have changed.
  await act(() => pause(50));
  // Without the pause before it, this would pass at once, since lina is already in the form when
  // the treatment changes.
  await holds('lina', null);
});

it('ignores the chair of a doctor who was replaced while it was read', async () => {
  await open({});
  await holds('rana', 'one');
  // Both changes happen inside one act, with a single microtask between them, so adam replaces
  // lina before the test waits for any chair. The chair must end up as adam's two, not emptied on
  // account of lina.
  await act(async () => {
    form.change(DOCTOR, 'lina');
    await Promise.resolve();
    form.change(DOCTOR, 'adam');
  });
  await holds('adam', 'two');
});
