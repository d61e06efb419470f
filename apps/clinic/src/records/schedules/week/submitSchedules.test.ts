/*
 * Saves hours on two simulated devices, each with its own database, and checks what is stored and
 * what is queued for upload. A test opens an editor with `edit`, saves through the function it
 * returns, and compares `read` with the expected weeks. `sync` plays the server by carrying the
 * queued changes of each device to the other. Since `takeUploads` empties the queue, tests also
 * call it to discard earlier changes before they check what a later save adds.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { addMember } from '#test/addMember';
import { hoursRows } from '#test/hoursRows';
import { openTestDatabase } from '#test/openTestDatabase';
import {
  createBuildClinicHoursQuery,
  externalCommitmentsQuery,
  inOrgMemberSchedulesQuery,
} from '../workScheduleQueries';
import type { ScheduleSubject, SchedulesFormValues } from './scheduleWeek';
import { submitOrganizationSchedule, submitSchedules } from './submitSchedules';
import { memberSubject, orgStoredSubject } from './weekRows';

const openDevice = async () => {
  const { db, powersync } = await openTestDatabase();
  for (const id of ['lina', 'sami']) await addMember(db, { id, user_id: `user ${id}` });

  /** The hours that are stored here, as an editor gets them. */
  const read = async (): Promise<SchedulesFormValues> => {
    // The clinic and both members are always returned in this order, even without any hours, so
    // whole results can be compared.
    const clinic = await createBuildClinicHoursQuery('clinic')(db).execute();
    const own = await inOrgMemberSchedulesQuery('clinic')(db).execute();
    const members = ['lina', 'sami'].map((id) =>
      memberSubject(
        id,
        own.filter(({ member_id }) => member_id === id),
      ),
    );
    return { subjects: [orgStoredSubject(clinic), ...members] };
  };
  /** What waits for the server, a list for each transaction. */
  const takeUploads = async () => {
    const transactions = [];
    // The same transaction would be returned again and again if it were not completed.
    for (let next = await powersync.getNextCrudTransaction(); next; next = await powersync.getNextCrudTransaction()) {
      transactions.push(next.crud);
      await next.complete();
    }
    return transactions;
  };
  // Adding the members has queued changes too; they are dropped so that later uploads hold nothing
  // but hours.
  await takeUploads();
  return {
    db,
    powersync,
    read,
    takeUploads,
    /** Opens an editor: what it saves goes by the hours of this moment. */
    edit: async () => {
      // Read once, when the editor is opened. Whatever arrives afterwards is unknown to its save,
      // as in a form that stays open.
      const stored = await read();
      return (...edited: ScheduleSubject[]) => {
        // Subjects that are not passed stay the stored ones, so they count as unchanged.
        const subjects = stored.subjects.map((one) => edited.find(({ memberId }) => memberId === one.memberId) ?? one);
        return submitSchedules(db, { organizationId: 'clinic', stored, values: { subjects } });
      };
    },
    receive: async (transactions: Awaited<ReturnType<typeof takeUploads>>) => {
      for (const { op, table, id, opData } of transactions.flat()) {
        // Runs for each change: a DELETE ends here, while a PUT then writes its row anew, which
        // also works if the id exists already.
        await powersync.execute(`delete from ${table} where id = ?`, [id]);
        const row = { id, ...opData };
        const [names, values] = [Object.keys(row), Object.values(row)];
        if (op === 'PUT') {
          await powersync.execute(`insert into ${table} (${names}) values (${names.map(() => '?')})`, values);
        }
      }
      // Writing the received rows has queued them here as well; without this, the next `sync`
      // would send them back.
      await takeUploads();
    },
  };
};
type Device = Awaited<ReturnType<typeof openDevice>>;

let desk: Device;
let phone: Device;
beforeEach(async () => {
  [desk, phone] = [await openDevice(), await openDevice()];
});
afterEach(async () => {
  for (const { powersync } of [desk, phone]) await powersync.close();
});

/** Exchanges what the two devices have stored since the last call, and returns it. */
const sync = async () => {
  // Both queues are taken before either device receives anything, because `receive` empties the
  // queue of its device and would discard changes that were still to be sent.
  const [fromDesk, fromPhone] = [await desk.takeUploads(), await phone.takeUploads()];
  await phone.receive(fromDesk);
  await desk.receive(fromPhone);
  return { fromDesk, fromPhone };
};

const clinicWeek = (...periods: string[]) => orgStoredSubject(hoursRows(...periods));
const weekOf = (memberId: string, ...periods: string[]) => memberSubject(memberId, hoursRows(...periods));

const expectHours = async (device: Device, ...subjects: ScheduleSubject[]) =>
  expect(await device.read()).toEqual({ subjects });

it('combines the weeks that two devices save', async () => {
  const save = await desk.edit();
  const clinic = clinicWeek('saturday 09:00-17:00', 'sunday 09:00-17:00');
  // Four rows: two days of the clinic, and two periods of the member on a single day.
  expect(await save(clinic, weekOf('lina', 'saturday 10:00-12:00', 'saturday 14:00-16:00'))).toEqual({
    subjectCount: 2,
    rowCount: 4,
  });
  expect((await sync()).fromDesk).toHaveLength(1);
  await expectHours(phone, clinic, weekOf('lina', 'saturday 10:00-12:00', 'saturday 14:00-16:00'), weekOf('sami'));

  // Both editors are opened before either saves, so neither knows of the other's change. They edit
  // different subjects, and each save must leave the other's alone.
  const [saveAtDesk, saveOnPhone] = [await desk.edit(), await phone.edit()];
  const [monday, shorter] = [
    clinicWeek('monday 08:00-10:00'),
    weekOf('lina', 'saturday 10:00-12:00', 'sunday 10:00-11:00'),
  ];
  expect(await saveAtDesk(monday)).toEqual({ subjectCount: 1, rowCount: 1 });
  expect(await saveOnPhone(shorter)).toEqual({ subjectCount: 1, rowCount: 2 });

  // A week is sent whole, and a period that stays keeps its id.
  const { fromPhone } = await sync();
  // One inner list means one transaction. The period 10:00-12:00 on Saturday is deleted and put
  // again under the same id, because the week is replaced as a whole.
  expect(fromPhone.map((crud) => crud.map(({ op, id }) => `${op} ${id}`).sort())).toEqual([
    [
      'DELETE saturday 10:00-12:00',
      'DELETE saturday 14:00-16:00',
      'PUT saturday 10:00-12:00',
      'PUT sunday 10:00-11:00',
    ],
  ]);
  for (const device of [desk, phone]) await expectHours(device, monday, shorter, weekOf('sami'));
});

it('replaces also what came from elsewhere since the editor was opened', async () => {
  const save = await desk.edit();
  // Gives both members hours that the editor at the desk has not seen.
  await (await phone.edit())(weekOf('lina', 'saturday 10:00-12:00'), weekOf('sami', 'friday 08:00-09:00'));
  await sync();
  // Only this member differs from what the editor began with. Their Saturday from the phone is
  // replaced, while the other member's Friday stays.
  await save(weekOf('lina', 'sunday 10:00-12:00'));
  await expectHours(desk, clinicWeek(), weekOf('lina', 'sunday 10:00-12:00'), weekOf('sami', 'friday 08:00-09:00'));
});

it('leaves the old hours where one of the new ones cannot be stored', async () => {
  const [clinic, own] = [clinicWeek('saturday 09:00-17:00'), weekOf('lina', 'saturday 10:00-12:00')];
  await (await desk.edit())(clinic, own);
  await desk.takeUploads();
  // Lets inserts of member hours fail. The clinic comes first among the subjects, so its new hours
  // are already written by then and must be rolled back too.
  await desk.powersync.execute(
    'create trigger full before insert on ps_data__member_work_schedules begin select raise(abort, "disk full"); end',
  );
  await expect(
    (await desk.edit())(clinicWeek('sunday 09:00-17:00'), weekOf('lina', 'sunday 10:00-12:00')),
  ).rejects.toThrow();
  await expectHours(desk, clinic, own, weekOf('sami'));
  // The rollback also covers the upload queue, so the server hears nothing of the failed save.
  expect(await desk.takeUploads()).toEqual([]);
});

it('writes nothing where only the order or the division of periods has changed', async () => {
  await (await desk.edit())(weekOf('lina', 'saturday 10:00-12:00', 'sunday 10:00-12:00'));
  await desk.takeUploads();
  // 10:00-11:00 and 11:00-12:00 touch and merge into the stored 10:00-12:00, so nothing differs.
  expect(
    await (await desk.edit())(weekOf('lina', 'sunday 10:00-12:00', 'saturday 11:00-12:00', 'saturday 10:00-11:00')),
  ).toEqual({
    subjectCount: 0,
    rowCount: 0,
  });
  expect(await desk.takeUploads()).toEqual([]);
});

it('removes the hours of a member who follows the clinic again', async () => {
  await (await desk.edit())(weekOf('lina', 'saturday 10:00-12:00', 'sunday 10:00-12:00'));
  // A member who follows the clinic yields no rows, whatever periods the form still holds: the
  // change counts as one subject with zero rows.
  expect(await (await desk.edit())({ ...weekOf('lina', 'sunday 10:00-12:00'), followsClinic: true })).toEqual({
    subjectCount: 1,
    rowCount: 0,
  });
  await expectHours(desk, clinicWeek(), weekOf('lina'), weekOf('sami'));
});

it("lets a member's other clinics see at once when they work here", async () => {
  await (await desk.edit())(weekOf('lina', 'saturday 10:00-12:00'));
  // Nothing has been synced yet, so the user's id must have been written by the save itself.
  const elsewhere = await externalCommitmentsQuery('user lina', 'another clinic')(desk.db).execute();
  expect(elsewhere).toMatchObject([{ day_of_week: 'saturday', starts_at: '10:00:00' }]);
});

it('replaces the hours of one clinic alone', async () => {
  const save = (organizationId: string, ...periods: string[]) =>
    submitOrganizationSchedule(desk.db, { organizationId, values: clinicWeek(...periods) });
  await save('clinic', 'saturday 09:00-17:00');
  await save('other', 'sunday 08:00-12:00');
  // The count covers the rows that are inserted, not the one that is deleted.
  expect(await save('clinic', 'monday 09:00-17:00')).toEqual({ rowCount: 1 });
  await expectHours(desk, clinicWeek('monday 09:00-17:00'), weekOf('lina'), weekOf('sami'));
  expect(await createBuildClinicHoursQuery('other')(desk.db).execute()).toHaveLength(1);
});
