/*
 * Sends changes the way a clinic's devices do and checks what the server makes of them: which are
 * refused and with what code, which are merged with what others wrote, and what happens to rows
 * that depend on them. One server and its store are shared by the tests, while each test gets a
 * new clinic with an owner and a doctor. A device sends its writes as one transaction and gets
 * back the list of refusals, so an empty list means that nothing was refused; the stored rows are
 * then read directly. Rights and other starting states that don't come from a device are put in
 * with `applyChange` or `rows.write`. The last two tests go through the API instead.
 */
import { randomUUID } from 'node:crypto';
import { DAY_MS, HOUR_MS, MINUTE_MS } from '@quorvelane/domain/durations';
import { MAX_TEXT_LENGTH, type StoredRow, type TableName } from '@quorvelane/domain/tables';
import { afterAll, beforeEach, describe, expect, it, vi } from 'vitest';
import { makeDevice, type Write } from '../test/makeDevice.ts';
import { startTestServer } from '../test/startTestServer.ts';
import { applyChange } from './applyChange.ts';

/**
 * Started once for the whole module, so rows of earlier tests are still in the store when a later
 * one runs. Lookups must therefore name an id, a patient, a user or a clinic of their own test,
 * and can't count a whole table.
 */
const server = await startTestServer();
afterAll(() => server.stop());

const { rows, store } = server.services;
/**
 * Gives a full hour of one fixed day: `at(9)` is `2026-03-01T09:00:00.000Z`. The padding keeps the
 * hour at two digits, without which the text would be no ISO time.
 */
const at = (hour: number) => `2026-03-01T${String(hour).padStart(2, '0')}:00:00.000Z`;
/**
 * What `given` writes is created and updated at 8 unless a row says otherwise. The tests use later
 * hours for changes, so a stored `updated_at` of 8 shows that a change left that column alone.
 */
const times = { created_at: at(8), updated_at: at(8) };

/**
 * These three are set anew before each test, so they can be read only inside a test or a helper
 * that it calls. The tables of `it.each` are built earlier, while the module loads, when they are
 * still undefined.
 */
let clinic: Awaited<ReturnType<typeof server.makeClinic<'owner' | 'doctor'>>>;
let owner: ReturnType<typeof makeDevice>;
let organizationId: string;

beforeEach(async () => {
  clinic = await server.makeClinic({ owner: ['owner'], doctor: ['doctor'] });
  organizationId = clinic.organizationId;
  // `deviceOf` is a constant declared further down. That works because the hook runs only after
  // the whole module has been evaluated.
  owner = deviceOf('owner');
});

/**
 * Each call makes another device, also for the same member: `deviceOf('owner')` next to `owner`
 * stands for a second device of one person. The services are handed over as a function, so they
 * are looked up when the device asks for them.
 */
const deviceOf = (name: 'owner' | 'doctor') => makeDevice(() => server.services, clinic.members[name].userId);
/**
 * Reads the store itself and not what a device believes. A row that isn't there gives undefined,
 * on which the checks for deleted and refused rows rely.
 */
const read = <T extends TableName>(table: T, id: string) => rows.read(table, id);

/** Rows written by the owner, which the test takes for granted. */
const given = (...writes: [TableName, Record<string, unknown>][]): string[] => {
  // The ids are drawn here and returned in the order of the writes. A row that names another one
  // therefore needs a second call, since the caller learns the first id only when this one
  // returns.
  const ids = writes.map(() => randomUUID());
  const inserts = writes.map(
    ([table, value], index): Write => ['insert', table, ids[index] as string, { ...times, ...value }],
  );
  // All rows go out in one transaction and none may be refused. A mistake in the preparation so
  // fails here, and not later as a puzzling result of the rule under test.
  expect(owner.send(...inserts)).toEqual([]);
  return ids;
};
const givenPatient = () =>
  given(['patient_profiles', { organization_id: organizationId, first_name: 'سامر' }])[0] as string;
/**
 * The treatment is assigned to the owner, which makes it a colleague's for the doctor. Tests about
 * rights depend on that.
 */
const givenTreatment = () => {
  const patient = givenPatient();
  const [treatment] = given([
    'treatments',
    { patient_profile_id: patient, assigned_organization_member_id: clinic.members.owner.memberId },
  ]);
  return { patient, treatment: treatment as string };
};

describe('a transaction', () => {
  it('is refused whole when one change does not pass, and the queue goes on', () => {
    const patient = randomUUID();
    // Only the phone number is wrong, since its value is a number where text is expected. The
    // patient before it would pass alone, but shares its transaction.
    const refused = owner.send(
      [
        'insert',
        'patient_profiles',
        patient,
        { organization_id: organizationId, first_name: 'سامر', last_name: 'خوري' },
      ],
      ['insert', 'patient_phone_numbers', randomUUID(), { patient_profile_id: patient, value: 963944 }],
    );
    // Both changes are reported, in the order sent and under their own numbers, though just the
    // second is at fault.
    expect(refused).toMatchObject([
      { client_change_id: 1, table_name: 'patient_profiles', row_id: patient, code: 'bad_value' },
      { client_change_id: 2, table_name: 'patient_phone_numbers', code: 'bad_value' },
    ]);
    // The refusal of the patient names the table of the phone numbers, so its reader learns which
    // change held up the rest. The patient isn't stored, and the same id can be used by the next
    // transaction, which passes.
    expect(refused[0]?.message).toContain('«أرقام هواتف المرضى»');
    expect(read('patient_profiles', patient)).toBeUndefined();
    expect(owner.send(['insert', 'patient_profiles', patient, { organization_id: organizationId }])).toEqual([]);
  });

  it('may name rows that it adds later, and delete a row to add it anew', () => {
    const [patient, phone, hours] = [randomUUID(), randomUUID(), randomUUID()];
    const monday = {
      organization_association_id: clinic.members.doctor.memberId,
      day_of_week: 'monday',
      starts_at: '09:00:00',
    };
    // The phone number stands before the patient that it names. Judging each reference at the
    // moment its row is written would refuse this order, although the transaction as a whole is
    // sound.
    expect(
      owner.send(
        ['insert', 'patient_phone_numbers', phone, { patient_profile_id: patient, value: '+963944123456' }],
        ['insert', 'patient_profiles', patient, { organization_id: organizationId }],
        ['insert', 'member_work_schedules', hours, { ...monday, ends_at: '12:00:00' }],
      ),
    ).toEqual([]);
    // The same id is deleted and added in one transaction, and the later write counts: the hours
    // end at 17:00 and no longer at 12:00.
    expect(
      owner.send(
        ['delete', 'member_work_schedules', hours],
        ['insert', 'member_work_schedules', hours, { ...monday, ends_at: '17:00:00' }],
      ),
    ).toEqual([]);
    expect(read('patient_phone_numbers', phone)).toMatchObject({ patient_profile_id: patient });
    // The device sent only the membership; the server has filled in the `user_id` that belongs to
    // it.
    expect(read('member_work_schedules', hours)).toMatchObject({
      ends_at: '17:00:00',
      user_id: clinic.members.doctor.userId,
    });
  });

  it('is ignored when it comes again', () => {
    const patient = givenPatient();
    // `draft` makes a request without sending it, so that the very same request can be delivered
    // twice. `send` makes a new one each time.
    const first = owner.draft(['update', 'patient_profiles', patient, { note: 'first' }]);
    owner.deliver(first);
    owner.send(['update', 'patient_profiles', patient, { note: 'second' }]);
    // The repeat is answered like the first delivery but not applied again. Otherwise the note
    // would go back from `second` to `first`.
    expect(owner.deliver(first)).toEqual([]);
    expect(read('patient_profiles', patient)?.note).toBe('second');

    const wrong = owner.draft(['update', 'patient_profiles', patient, { note: 'x'.repeat(1_000_001) }]);
    const refused = owner.deliver(wrong);
    expect(refused).toHaveLength(1);
    // A refused request that comes again gets the same refusals, so a device that lost the first
    // answer still learns what was refused.
    expect(owner.deliver(wrong)).toEqual(refused);
  });

  it('leaves nothing behind when the server fails, and is taken at the next try', () => {
    const patient = randomUUID();
    const request = owner.draft(['insert', 'patient_profiles', patient, { organization_id: organizationId }]);
    // The trigger makes each insert into `audit_log` fail, which stands for a failure in the
    // middle of the work. It has to be dropped before the second delivery, and also because the
    // later tests write to the same store.
    store.sqlite.exec(
      "create temp trigger full before insert on audit_log begin select raise(abort, 'disk full'); end",
    );
    // A failing server throws and doesn't answer with a refusal, since nothing has been decided
    // about the change. The request isn't remembered as done either: the same one is taken below
    // once the trigger is gone.
    expect(() => owner.deliver(request)).toThrow('disk full');
    store.sqlite.exec('drop trigger full');
    expect(read('patient_profiles', patient)).toBeUndefined();
    expect(owner.deliver(request)).toEqual([]);
    expect(read('patient_profiles', patient)).toBeDefined();
  });

  it('says when its row was deleted meanwhile, unless that does not matter', () => {
    // An update of a row that is gone is reported when it carries something a person wrote, here a
    // note. A new place in an order, or a second deletion, is dropped without a word, because
    // nothing of worth is lost.
    expect(owner.send(['update', 'todos', randomUUID(), { notes: 'a' }])).toMatchObject([{ code: 'does_not_fit' }]);
    expect(owner.send(['update', 'todos', randomUUID(), { order_key: 'a', updated_at: at(9) }])).toEqual([]);
    expect(owner.send(['delete', 'todos', randomUUID()])).toEqual([]);
  });
});

describe('an appointment that two devices changed', () => {
  // Status and time of cancellation belong together, and the cases below let neither stand without
  // the other. Checking in clears `canceled_at`, a lone `canceled_at` on a scheduled appointment
  // is dropped, and `scheduled` alone doesn't undo a cancellation; sent together with a null
  // `canceled_at`, it does.
  const cancelled = { status: 'cancelled', canceled_at: at(9) };
  // A hundred years after the other times, so that it lies in the future whenever the test runs.
  // An appointment that lies ahead can't be completed or checked in.
  const ahead = { starts_at: '2126-03-01T10:00:00.000Z', ends_at: '2126-03-01T11:00:00.000Z' };
  // Each case holds a name, what differs at the start from an appointment from 10 to 11, the first
  // change, the second change and the result. In the first case the appointment has moved to 14 to
  // 15, so an end at 12 is dropped and 15 stays. In the fourth, a start at 13:00 the day before
  // gives 22 hours until 11; an end at 15 would make 26 and is dropped.
  it.each([
    [
      'the end no longer follows the start',
      {},
      { starts_at: at(14), ends_at: at(15) },
      { ends_at: at(12) },
      { ends_at: at(15) },
    ],
    ['a longer end still fits', {}, { starts_at: at(9) }, { ends_at: at(12) }, { starts_at: at(9), ends_at: at(12) }],
    [
      'one sends its end and another its start: it does not end before it starts',
      { ends_at: at(14) },
      { ends_at: at(11) },
      { starts_at: at(12) },
      { starts_at: at(10), ends_at: at(11) },
    ],
    [
      'one sends its start and another its end: it does not last for days',
      {},
      { starts_at: '2026-02-28T13:00:00.000Z' },
      { ends_at: at(15) },
      { starts_at: '2026-02-28T13:00:00.000Z', ends_at: at(11) },
    ],
    [
      'whose patient came all the same is no longer cancelled',
      {},
      cancelled,
      { status: 'checked_in' },
      { status: 'checked_in', canceled_at: null },
    ],
    [
      'a cancelled one is not brought back by a move',
      { status: 'checked_in' },
      cancelled,
      { status: 'scheduled' },
      cancelled,
    ],
    [
      'one that was brought back does not keep half a cancellation',
      cancelled,
      { status: 'scheduled', canceled_at: null },
      { canceled_at: at(10) },
      { canceled_at: null },
    ],
    [
      'both halves together win',
      {},
      cancelled,
      { status: 'scheduled', canceled_at: null },
      { status: 'scheduled', canceled_at: null },
    ],
    [
      'has not taken place if it was moved ahead',
      {},
      ahead,
      { status: 'completed' },
      { ...ahead, status: 'scheduled' },
    ],
    ['is still to come once it is moved ahead', {}, { status: 'completed' }, ahead, { ...ahead, status: 'scheduled' }],
    [
      'one that is cancelled and lies ahead stays cancelled',
      { ...ahead, ...cancelled },
      {},
      { status: 'checked_in' },
      { ...ahead, ...cancelled },
    ],
  ])('%s', (_, start, first, second, result) => {
    const patient_profile_id = givenPatient();
    const [id = ''] = given([
      'patient_appointments',
      { patient_profile_id, starts_at: at(10), ends_at: at(11), status: 'scheduled', ...start },
    ]);
    expect(owner.send(['update', 'patient_appointments', id, first])).toEqual([]);
    // The second change says nothing of what its device knew, so the server has just the stored
    // row to compare it with. The note travels along to show that only what clashes is dropped and
    // the rest of the change is stored.
    const refused = owner.send(['update', 'patient_appointments', id, { ...second, notes: 'kept' }]);
    expect(read('patient_appointments', id)).toMatchObject({ ...result, notes: 'kept' });
    // The expected refusal is worked out from the stored row: one `does_not_fit` if any value of
    // the second change was not taken, else none. A side effect on a column that the change didn't
    // name is not reported, as when moving a completed appointment ahead makes it scheduled again.
    expect(refused.map(({ code }) => code)).toEqual(
      Object.entries(second).some(([name, value]) => read('patient_appointments', id)?.[name as 'notes'] !== value)
        ? ['does_not_fit']
        : [],
    );
  });

  it('has no entry in its history for a status that it did not get', () => {
    const patient_profile_id = givenPatient();
    const [id = ''] = given(['patient_appointments', { patient_profile_id, ...cancelled }]);
    // Sends a change of status together with its entry in the history, and returns the number of
    // refusals and the status in the stored entry. `[2, undefined]` means that both were refused
    // and no entry is left.
    const say = (to_status: string, device = owner) => {
      const event = randomUUID();
      const refused = device.send(
        ['update', 'patient_appointments', id, { status: to_status }],
        ['insert', 'patient_appointment_status_events', event, { patient_appointment_id: id, to_status }],
      );
      return [refused.length, read('patient_appointment_status_events', event)?.to_status];
    };
    // The status alone can't bring back a cancelled appointment. Here that costs the whole
    // transaction, because an entry for a status that was never reached would make the history
    // untrue.
    expect(say('scheduled')).toEqual([2, undefined]);
    // Who may edit, but neither cancel nor restore.
    const allowed = { organization_id: organizationId, user_id: clinic.members.doctor.userId, effect: 'allow' };
    const row = { ...allowed, on: 'non_own_appointments', action: 'edit', created_at: at(7) };
    applyChange(server.services, null, { table: 'permission_overrides', id: randomUUID(), row });
    // The doctor may now edit a colleague's appointments, yet taking one out of its cancellation
    // needs more than that. The owner sends the same step below and it passes, so it is the right
    // that decides here and not the state of the row.
    expect(say('completed', deviceOf('doctor'))).toEqual([2, undefined]);
    expect(read('patient_appointments', id)).toMatchObject(cancelled);
    expect(say('completed')).toEqual([0, 'completed']);
  });
});

// The overrides let the doctor change a colleague's appointments and payments while hiding the
// treatments to which these belong. His device may so send an empty treatment for a row that has
// one.
it('leaves appointments and payments the treatment that their sender can’t read, but for another patient', () => {
  const member = { organization_id: organizationId, user_id: clinic.members.doctor.userId };
  for (const [on, action, effect] of [
    ['non_own_appointments', 'edit', 'allow'],
    ['non_own_transactions', 'write', 'allow'],
    ['non_own_treatments', 'read_basic', 'deny'],
  ]) {
    const row = { ...member, on, action, effect, created_at: at(7) };
    applyChange(server.services, null, { table: 'permission_overrides', id: randomUUID(), row });
  }
  const { patient, treatment } = givenTreatment();
  const of = { patient_profile_id: patient, treatment_id: treatment };
  const [id = ''] = given(['patient_appointments', of]);
  const doctor = deviceOf('doctor');
  const update = (change: object) => doctor.send(['update', 'patient_appointments', id, { ...change }]);

  // The empty treatment is refused and the stored link stays, but the note of the same change is
  // kept. The payment below is treated alike.
  expect(update({ notes: 'أ', treatment_id: null })).toMatchObject([{ code: 'does_not_fit' }]);
  expect(read('patient_appointments', id)).toMatchObject({ ...of, notes: 'أ' });
  const money = {
    organization_id: organizationId,
    kind: 'paid_by_patient_to_organization',
    amount: 5,
    currency: 'USD',
  };
  const [paid = ''] = given(['transactions', { ...money, ...of }]);
  const takenOff = doctor.send(['update', 'transactions', paid, { notes: 'أ', treatment_id: null }]);
  expect(takenOff).toMatchObject([{ code: 'does_not_fit' }]);
  expect(read('transactions', paid)).toMatchObject({ ...of, notes: 'أ' });
  // With another patient the old treatment can't stay, since it belongs to the first one. Here the
  // empty value is therefore taken, although the doctor still can't see what he removes.
  const moved = { patient_profile_id: givenPatient(), treatment_id: null };
  expect(update(moved)).toEqual([]);
  expect(read('patient_appointments', id)).toMatchObject(moved);
  // The owner sees the treatment.
  expect(owner.send(['update', 'patient_appointments', id, of])).toEqual([]);
  // The same change that was refused for the doctor passes for the owner, who can see what is
  // being taken off.
  expect(owner.send(['update', 'patient_appointments', id, { treatment_id: null }])).toEqual([]);
  expect(read('patient_appointments', id)?.treatment_id).toBeNull();
});

it('keeps what two devices answer in one form, both without a network', () => {
  // Builds the answers of a form with one question at the top and one inside a group, so that
  // merging has to reach nested items too. With null a question is there but has no `answer` at
  // all.
  const write = (allergy: string | null, medicines: number | null) => {
    const item = [
      { linkId: 'allergy', ...(allergy && { answer: [{ valueString: allergy }] }) },
      { linkId: 'more', item: [{ linkId: 'medicines', ...(medicines && { answer: [{ valueInteger: medicines }] }) }] },
    ];
    return { response_json: JSON.stringify({ item }) };
  };
  const [form = ''] = given(['filled_forms', { patient_profile_id: givenPatient(), ...write(null, 1) }]);
  // The last part of the write is what the device knew before it changed the form. The server
  // needs it to tell an answer that was changed from one that is merely old.
  const answer = (device: typeof owner, now: object, known: object) =>
    expect(device.send(['update', 'filled_forms', form, { ...now }, { ...known }])).toEqual([]);

  answer(owner, write('بنسلين', 1), write(null, 1));
  // The doctor's device sends no allergy, but it didn't know of one either, so this is no removal.
  // Only its medicines differ from what it knew, from 1 to 3, and the result holds both people's
  // answers.
  answer(deviceOf('doctor'), write(null, 3), write(null, 1));
  expect(read('filled_forms', form)).toMatchObject(write('بنسلين', 3));
  // Taken back, by a device that knows all.
  answer(owner, write(null, 3), write('بنسلين', 3));
  // The same content as the doctor sent before now removes the allergy, because this time the
  // device knew it and left it out.
  expect(read('filled_forms', form)).toMatchObject(write(null, 3));
});

it('keeps the phone numbers that two devices add to one lab, both without a network', () => {
  const write = (...numbers: string[]) => ({ phone_numbers: JSON.stringify(numbers) });
  const [lab = ''] = given(['labs', { organization_id: organizationId, ...write('1') }]);
  const save = (device: typeof owner, now: object, known: object) =>
    expect(device.send(['update', 'labs', lab, { ...now }, { ...known }])).toEqual([]);
  // Both devices start from `1`; one adds `2`, the other `3`. The second list lacks `2` only
  // because its device never knew it, so the stored list becomes `1`, `2`, `3`.
  save(owner, write('1', '2'), write('1'));
  save(deviceOf('owner'), write('1', '3'), write('1'));
  expect(read('labs', lab)).toMatchObject(write('1', '2', '3'));
  // What a device says that it knew may be anything.
  save(owner, write('4'), { phone_numbers: '{' });
  // What the device claims to have known isn't readable JSON here. There is then nothing to
  // compare with, and the list that it sends replaces the stored one without a refusal.
  expect(read('labs', lab)).toMatchObject(write('4'));
});

describe('a finalised form', () => {
  const answers = (medicine: string) => ({ response_json: JSON.stringify({ medicine }), status: 'completed' });
  const finalised = { ...answers('بنسلين'), finalized_at: at(9) };
  // The patient comes from `givenPatient`, whose first name the refusals below repeat.
  const givenForm = (value = {}) => {
    const patient_profile_id = givenPatient();
    return given(['filled_forms', { patient_profile_id, status: 'in_progress', ...value }])[0] as string;
  };

  it('keeps its answers, and whoever answered it elsewhere is told', () => {
    const form = givenForm();
    expect(owner.send(['update', 'filled_forms', form, finalised])).toEqual([]);
    const late = deviceOf('doctor');
    const refused = late.send(['update', 'filled_forms', form, { ...answers('لا شيء'), updated_at: at(10) }]);
    // The message names the form and its patient, so that whoever answered it knows where to look.
    // Trying to reopen the form, on the next line, is ignored without a refusal, as no answers are
    // lost by it.
    expect(refused).toMatchObject([{ code: 'does_not_fit', message: expect.stringMatching(/«.+» \(سامر\): اعتُمد/) }]);
    expect(late.send(['update', 'filled_forms', form, { finalized_at: null }])).toEqual([]);
    // Finalising the same answers again is no fault, and changes nothing.
    expect(late.send(['update', 'filled_forms', form, { ...finalised, finalized_at: at(10) }])).toEqual([]);
    // Neither the time of finalising nor `updated_at` has moved, though later ones were sent. A
    // finalised form can still be deleted, as the next lines show.
    expect(read('filled_forms', form)).toMatchObject({ ...finalised, updated_at: at(8) });
    expect(late.send(['delete', 'filled_forms', form])).toEqual([]);
    expect(read('filled_forms', form)).toBeUndefined();
  });

  it('stays as it is, and what a device without a network had answered becomes a form of its own', () => {
    // Called without answers it gives the question with an empty list, which is the state that the
    // tablet knew at first.
    const respond = (...answer: string[]) => {
      const item = [{ linkId: 'allergy', answer: answer.map((valueString) => ({ valueString })) }];
      return { response_json: JSON.stringify({ item }) };
    };
    const form = givenForm(respond());
    const { patient_profile_id = '' } = read('filled_forms', form) ?? {};
    const final = { ...respond('لا'), status: 'completed', finalized_at: at(9) };
    expect(owner.send(['update', 'filled_forms', form, final])).toEqual([]);

    const tablet = deviceOf('doctor');
    const saves = [respond(), respond('بنسلين'), respond('بنسلين ولاتكس')];
    // Each save is sent with the one before it as what the device knew. After `slice(1)` index 0
    // belongs to the second entry of `saves`, so `saves[index]` is its predecessor.
    for (const [index, save] of saves.slice(1).entries()) {
      const refused = tablet.send(['update', 'filled_forms', form, { ...save, updated_at: at(10) }, saves[index]]);
      expect(refused).toMatchObject([{ message: expect.stringMatching(/\(سامر\): اعتُمد.+ مستقل/) }]);
    }
    const forms = rows.find('filled_forms', { patient_profile_id });
    // Two late saves give one extra form and not two: the second save finds the copy that the
    // first one made. The copy holds the newest answers and is still open, while the finalised
    // form is untouched.
    expect(forms).toHaveLength(2);
    expect(forms.find(({ id }) => id === form)).toMatchObject(final);
    expect(forms.find(({ id }) => id !== form)).toMatchObject({
      ...saves[2],
      status: 'in_progress',
      finalized_at: null,
    });
  });

  it('may get its last answers in the transaction that finalises it', () => {
    const form = givenForm(answers('لا شيء'));
    const { finalized_at, ...saved } = finalised;
    // The answers come after the change that finalises the form. Judged one by one they would be
    // late, but within one transaction they belong to the same step.
    expect(
      owner.send(['update', 'filled_forms', form, { finalized_at }], ['update', 'filled_forms', form, saved]),
    ).toEqual([]);
    expect(read('filled_forms', form)).toMatchObject(finalised);
  });
});

it('keeps the order of what a device says to have added next year', () => {
  const [patient = ''] = given(['patient_profiles', { organization_id: organizationId }]);
  // The clock stands still, so the three rows arrive in the same millisecond. Their order can then
  // come only from the server and not from time that passes between them.
  vi.spyOn(Date, 'now').mockReturnValue(Date.now());
  const added = [1, 2, 3].map((minute) => {
    const created_at = new Date(Date.now() + 365 * DAY_MS + minute * MINUTE_MS).toISOString();
    const [phone = ''] = given(['patient_phone_numbers', { patient_profile_id: patient, created_at }]);
    return read('patient_phone_numbers', phone)?.created_at;
  });
  vi.restoreAllMocks();
  // Equal to its own sorted list without duplicates means that the times both rise and differ. ISO
  // times of one form sort as text in the order of time.
  expect(added).toEqual([...new Set(added)].sort());
});

describe('a stored value that no device changes', () => {
  const optedOut = { reminders_opted_out_at: at(7) };
  const patient = { first_name: 'سامر', user_id: null, ...times, ...optedOut };
  // Each case gives a change and the codes expected for it. An attempt to erase the opt-out or to
  // claim the patient is forbidden; a false time of creation or an empty name is passed over in
  // silence. Values equal to the stored ones are no change, so a device may send a whole row back.
  it.each<[string, Record<string, unknown>, string[]]>([
    ['an opt-out is not erased', { reminders_opted_out_at: null }, ['forbidden']],
    ['nobody makes the patient their own', { user_id: 'me' }, ['forbidden']],
    ['what is sent as it is may be sent', { ...patient, note: 'a' }, []],
    ['a patient was added when it was added', { created_at: '2001-01-01T00:00:00.000Z', note: 'a' }, []],
    ['a name is not emptied', { first_name: ' ', note: 'a' }, []],
  ])('%s', (_, change, refused) => {
    const id = givenPatient();
    // Written to the store directly and not sent by a device, since the row has to hold an opt-out
    // that the rules for devices would then guard.
    store.transaction(() => rows.write('patient_profiles', { ...patient, organization_id: organizationId, id }));
    const sent = owner.send(['update', 'patient_profiles', id, { ...change, address: 'حلب' }]);
    expect(sent.map(({ code }) => code)).toEqual(refused);
    // A forbidden change takes the address that came with it down too. A value that is merely
    // passed over doesn't: address and note are stored.
    const saved = refused.length > 0 ? { address: null } : { address: 'حلب', note: 'a' };
    expect(read('patient_profiles', id)).toMatchObject({ ...patient, ...saved });
  });
});

describe('a new row', () => {
  const daysAgo = (days: number) => new Date(Date.now() - days * DAY_MS).toISOString();

  it('was added by who sends it, and no later change says otherwise', () => {
    const { doctor, owner: boss } = clinic.members;
    const task = { organization_id: organizationId, assigned_organization_member_id: doctor.memberId };
    const [id, patient, appointment, event] = [randomUUID(), givenPatient(), randomUUID(), randomUUID()];
    const doctorsDevice = deviceOf('doctor');
    const byBoss = { created_by_organization_member_id: boss.memberId };
    // The doctor's device names the owner as the author. That is no reason for a refusal, but the
    // stored author is the doctor, both here and after the update that says it again. The status
    // event further down follows the same rule for `changed_by_member_id`.
    expect(doctorsDevice.send(['insert', 'todos', id, { ...task, ...byBoss }])).toEqual([]);
    expect(doctorsDevice.send(['update', 'todos', id, { ...byBoss, notes: 'أ' }])).toEqual([]);
    expect(read('todos', id)).toMatchObject({ created_by_organization_member_id: doctor.memberId, notes: 'أ' });

    const own = { patient_profile_id: patient, assigned_organization_member_id: doctor.memberId };
    const change = { patient_appointment_id: appointment, to_status: 'scheduled', changed_by_member_id: boss.memberId };
    expect(
      doctorsDevice.send(
        ['insert', 'patient_appointments', appointment, own],
        ['insert', 'patient_appointment_status_events', event, change],
      ),
    ).toEqual([]);
    expect(read('patient_appointment_status_events', event)?.changed_by_member_id).toBe(doctor.memberId);
  });

  it('is there once when two people make the same credit of the same money, and belongs to the first', () => {
    const { doctor, owner: boss } = clinic.members;
    for (const action of ['read', 'add', 'delete']) {
      const allowed = { organization_id: organizationId, user_id: doctor.userId, effect: 'allow' };
      const row = { ...allowed, on: 'non_own_transactions', action };
      applyChange(server.services, null, { table: 'permission_overrides', id: randomUUID(), row });
    }
    const patient = givenPatient();
    const [treatment = ''] = given([
      'treatments',
      { patient_profile_id: patient, assigned_organization_member_id: doctor.memberId },
    ]);
    const money = { organization_id: organizationId, patient_profile_id: patient, amount: 50, currency: 'USD' };
    const [payment = ''] = given(['transactions', { ...money, treatment_id: treatment }]);
    // Both people use the same ids for the group and the credit. This is how the server can
    // recognise the second conversion as the one that it has already.
    const [group, credit] = [randomUUID(), randomUUID()];
    // Turns a payment of 50 into credit in one transaction: the group and the credit are added,
    // the old payment and its treatment deleted. The hour and the author differ between the two
    // senders, which shows later whose version was kept.
    const keepAsCredit = (hour: number, created_by_member_id: string): Write[] => {
      const now = { created_at: at(hour), updated_at: at(hour), created_by_member_id };
      const row = { ...money, ...now, kind: 'paid_by_patient_as_credit', payment_group_id: group };
      return [
        ['insert', 'payment_groups', group, { organization_id: organizationId, kind: 'credit_conversion', ...now }],
        ['insert', 'transactions', credit, row],
        ['delete', 'transactions', payment],
        ['delete', 'treatments', treatment],
      ];
    };
    expect(owner.send(...keepAsCredit(9, boss.memberId))).toEqual([]);
    const stored = rows.find('transactions', { patient_profile_id: patient });
    expect(stored).toMatchObject([{ id: credit, created_by_member_id: boss.memberId }]);
    // All four writes come too late: two rows exist already and two are gone. None is refused, and
    // the stored credit is still exactly the one from 9 o'clock, so the 50 isn't credited twice.
    expect(deviceOf('doctor').send(...keepAsCredit(10, doctor.memberId))).toEqual([]);
    expect(rows.find('transactions', { patient_profile_id: patient })).toEqual(stored);
  });

  it.each([
    ['three weeks ago, without a network', daysAgo(21), true],
    ['a year ago', daysAgo(365), false],
    ['tomorrow', daysAgo(-1), false],
    ['at no time', null, false],
  ])('keeps the time that its device says only if that can be true: %s', (_, created_at, isBelieved) => {
    const id = randomUUID();
    expect(owner.send(['insert', 'chairs', id, { organization_id: organizationId, created_at }])).toEqual([]);
    const stored = String(read('chairs', id)?.created_at);
    // A time three weeks back is kept to the letter. One from a year ago, one from tomorrow or
    // none at all is replaced by the time of arrival, for which a minute of tolerance leaves room.
    if (isBelieved) expect(stored).toBe(created_at);
    else expect(Math.abs(Date.parse(stored) - Date.now())).toBeLessThan(MINUTE_MS);
  });
});

// The two numbers are how far from now the device claims to be and how far from now the stored
// time must lie. A claim of an hour ahead becomes now, while an hour or a year back stays, unlike
// a `created_at` from a year ago in the test above.
it.each<[string, Write[0], number, number]>([
  ['added next year', 'insert', 365 * DAY_MS, 0],
  ['changed next year', 'update', 365 * DAY_MS, 0],
  ['changed in an hour', 'update', HOUR_MS, 0],
  ['changed an hour ago', 'update', -HOUR_MS, -HOUR_MS],
  ['changed last year, without a network', 'update', -365 * DAY_MS, -365 * DAY_MS],
])('takes what a device says to have %s for done by now, and leaves the past as it is', (_, operation, said, kept) => {
  const [known = ''] = given(['todos', { organization_id: organizationId }]);
  // An insert needs an id of its own; an update goes to the task that was just added.
  const id = operation === 'insert' ? randomUUID() : known;
  const timeIn = (ms: number) => new Date(Date.now() + ms).toISOString();
  const task = {
    organization_id: organizationId,
    completed_at: timeIn(said),
    // The same moment as a clock in Damascus shows it.
    updated_at: timeIn(said + 3 * HOUR_MS).replace('Z', '+03:00'),
  };
  expect(owner.send([operation, 'todos', id, task])).toEqual([]);
  const stored = read('todos', id);
  for (const time of [stored?.completed_at, stored?.updated_at]) {
    // Subtracting `kept` leaves only the time that the test itself took. With `kept` at minus one
    // hour, a stored time of one hour ago gives about 0.
    expect(Math.abs(Date.parse(time ?? '') - Date.now() - kept)).toBeLessThan(MINUTE_MS);
  }
});

describe('amounts and texts have their limits', () => {
  // The last value is a part of the expected message, or undefined if the row must pass. Money has
  // a lower and an upper limit, but a place in an order may be negative. A text may reach
  // `MAX_TEXT_LENGTH` exactly, and one character more is refused with the limit, 10,000 in Arabic
  // digits, in the message.
  it.each<[string, TableName, Record<string, unknown>, string | undefined]>([
    ['money below 0', 'transactions', { amount: -0.01 }, 'أقل من صفر'],
    ['money that adds up to nothing', 'transactions', { amount: 1e300 }, 'أكبر من المسموح'],
    ['no money', 'transactions', { amount: 0 }, undefined],
    ['a price below 0', 'lab_services', { default_amount: -5 }, 'أقل من صفر'],
    ['a place in an order below 0', 'wallets', { sort_order: -1 }, undefined],
    ['a note of some pages', 'transactions', { notes: 'ا'.repeat(MAX_TEXT_LENGTH) }, undefined],
    ['a note without an end', 'transactions', { notes: 'ا'.repeat(MAX_TEXT_LENGTH + 1) }, '١٠٬٠٠٠'],
  ])('%s', (_, table, value, reason) => {
    const id = randomUUID();
    const refused = owner.send(['insert', table, id, { organization_id: organizationId, ...value }]);
    expect(refused.map(({ code }) => code)).toEqual(reason ? ['bad_value'] : []);
    // For a row that passes, this compares an empty text with an empty one and so holds by itself;
    // the stored values are then checked on the next line.
    expect(refused[0]?.message ?? '').toContain(reason ?? '');
    if (!reason) expect(read(table, id)).toMatchObject(value);
  });

  it('but a picture is longer than any text', () => {
    const [id, picture] = [randomUUID(), 'x'.repeat(50_000)];
    const document = { patient_profile_id: givenPatient(), thumbnail_base64: picture };
    expect(owner.send(['insert', 'patient_documents', id, document])).toEqual([]);
    expect(read('patient_documents', id)?.thumbnail_base64).toBe(picture);
  });

  it('a doctor’s share, which is at most the whole', () => {
    const { treatment } = givenTreatment();
    // The share is a fraction, so 1 is the whole. A 40 that is meant as per cent is refused, and
    // the stored 1 stays.
    const give = (assigned_organization_member_profit_share: number) =>
      owner.send(['update', 'treatments', treatment, { assigned_organization_member_profit_share }]);
    expect(give(1)).toEqual([]);
    expect(give(40)).toMatchObject([{ code: 'bad_value' }]);
    expect(read('treatments', treatment)?.assigned_organization_member_profit_share).toBe(1);
  });
});

describe('where a unique key allows one row', () => {
  it('two devices fill the same one, and both go on under their own id', () => {
    const [first, second] = [randomUUID(), randomUUID()];
    const clinicRow = { organization_id: organizationId, ...times };
    owner.send(['insert', 'organization_preferences', first, { ...clinicRow, enabled_currencies: '["USD"]' }]);
    const tablet = deviceOf('owner');
    // The second device adds the preferences under another id, although a clinic has just one such
    // row. Its values go into the first row in place of a refusal, and the device may go on using
    // its own id, as the update below does.
    expect(tablet.send(['insert', 'organization_preferences', second, { ...clinicRow, hour_cycle: 'h24' }])).toEqual(
      [],
    );
    expect(tablet.send(['update', 'organization_preferences', second, { numbering_system: 'latn' }])).toEqual([]);
    // One row is left, under the first id, with the currencies of one device and the hour cycle
    // and digits of the other.
    expect(rows.find('organization_preferences', { organization_id: organizationId })).toMatchObject([
      { id: first, enabled_currencies: '["USD"]', hour_cycle: 'h24', numbering_system: 'latn' },
    ]);
  });

  it("a person's own settings are there once, whichever device adds them", () => {
    const { userId: user_id } = clinic.members.owner;
    const own = { user_id, ...times };
    // The user has preferences before any device adds some. The insert below carries a new id but
    // ends up in this row, where `onboarding_completed` keeps its value.
    const [known] = rows.find('user_preferences', { user_id });
    const preferences = { ...own, default_calendar_visibility: 'team' };
    expect(owner.send(['insert', 'user_preferences', randomUUID(), preferences])).toEqual([]);
    expect(rows.find('user_preferences', { user_id })).toMatchObject([
      { id: known?.id, onboarding_completed: 1, default_calendar_visibility: 'team' },
    ]);

    const [first, second] = [randomUUID(), randomUUID()];
    const tablet = deviceOf('owner');
    owner.send(['insert', 'member_availability_sharing', first, { ...own, enabled: 1 }]);
    tablet.send(['insert', 'member_availability_sharing', second, { ...own, enabled: 0 }]);
    // Both devices set the same column, and the one that came last wins: `enabled` is 0 under the
    // first id.
    expect(rows.find('member_availability_sharing', { user_id })).toMatchObject([{ id: first, enabled: 0 }]);
    expect(tablet.send(['update', 'member_availability_sharing', second, { enabled: 1 }])).toEqual([]);
    expect(rows.find('member_availability_sharing', { user_id })).toMatchObject([{ id: first, enabled: 1 }]);
  });

  it("a patient's label and number that two people add are there once, with all else that they wrote", () => {
    const patient = givenPatient();
    const [label = ''] = given(['patient_profile_labels', { organization_id: organizationId, label: 'VIP' }]);
    const [first, second] = [randomUUID(), randomUUID()];
    // One transaction that carries a change to the patient, a label and a phone number. If the
    // duplicates made it fail, the note or the address would be lost with them.
    const add = (link: string, hour: number, change: Record<string, string>): Write[] => {
      const now = { created_at: at(hour), updated_at: at(hour) };
      const row = { patient_profile_id: patient, ...now };
      return [
        ['update', 'patient_profiles', patient, change],
        ['insert', 'patient_profile_label_associations', link, { ...row, patient_profile_label_id: label }],
        ['insert', 'patient_phone_numbers', randomUUID(), { ...row, value: '+963944123456', order_key: 'a0' }],
      ];
    };
    expect(owner.send(...add(first, 9, { note: 'من رنا' }))).toEqual([]);
    const doctor = deviceOf('doctor');
    expect(doctor.send(...add(second, 10, { address: 'حلب' }))).toEqual([]);

    const links = () => rows.find('patient_profile_label_associations', { patient_profile_id: patient });
    // For a link, the second insert changes nothing: the id and the time of 9 o'clock stay, and
    // not those of 10.
    expect(links()).toMatchObject([{ id: first, updated_at: at(9) }]);
    expect(rows.find('patient_phone_numbers', { patient_profile_id: patient })).toHaveLength(1);
    expect(read('patient_profiles', patient)).toMatchObject({ note: 'من رنا', address: 'حلب' });
    // The second id still stands for the kept link, so the doctor can delete it by the only id
    // that his device knows.
    expect(doctor.send(['delete', 'patient_profile_label_associations', second])).toEqual([]);
    expect(links()).toEqual([]);
  });

  // The third entry is a function because a label needs a clinic, which doesn't exist yet when
  // this table is built.
  it.each<['treatment_tooth_associations' | 'treatment_label_associations', string, () => string]>([
    ['treatment_tooth_associations', 'tooth_id', () => 'Tooth37'],
    [
      'treatment_label_associations',
      'treatment_label_id',
      () => given(['treatment_labels', { organization_id: organizationId, label: 'عاجل' }])[0] ?? '',
    ],
  ])('a treatment has one row of %s for each %s', (table, column, thing) => {
    const { treatment } = givenTreatment();
    const link = { treatment_id: treatment, [column]: thing() };
    const [kept, other, anew] = [randomUUID(), randomUUID(), randomUUID()];
    const [phone, tablet] = [deviceOf('owner'), deviceOf('owner')];
    const links = () => rows.find(table, { treatment_id: treatment }).map(({ id }) => id);
    expect(phone.send(['insert', table, kept, link])).toEqual([]);
    expect(tablet.send(['insert', table, other, link])).toEqual([]);
    expect(links()).toEqual([kept]);
    // The tablet may not know yet that its own is the phone's.
    expect(tablet.send(['delete', table, other], ['insert', table, anew, link])).toEqual([]);
    expect(links()).toEqual([anew]);
    // The phone deletes a row that is already gone. Its old id must not lead to the new link,
    // which nobody asked to delete.
    expect(phone.send(['delete', table, kept])).toEqual([]);
    expect(links()).toEqual([anew]);
  });

  it("a service's steps follow to the row that was kept", () => {
    const [type = ''] = given(['treatment_types', { organization_id: organizationId, name: 'تنظيف' }]);
    const [kept, other, step] = [randomUUID(), randomUUID(), randomUUID()];
    const service = { organization_id: organizationId, treatment_type_id: type };
    owner.send([
      'insert',
      'treatment_type_organization_customizations',
      kept,
      { ...service, default_duration_minutes: 45 },
    ]);
    const tablet = deviceOf('owner');
    // The tablet's steps name the id that the tablet gave to the service, but that row is merged
    // into the owner's. The server has to point them to the kept one, whether they come before the
    // service, after it or in a later transaction.
    const ofOther = { treatment_type_organization_customizations_id: other };
    const [before, after] = [randomUUID(), randomUUID()];
    expect(
      tablet.send(
        ['insert', 'treatment_type_steps', before, ofOther],
        ['insert', 'treatment_type_organization_customizations', other, { ...service, amount: 50 }],
        ['insert', 'treatment_type_steps', after, ofOther],
      ),
    ).toEqual([]);
    expect(tablet.send(['insert', 'treatment_type_steps', step, ofOther])).toEqual([]);
    for (const id of [before, after, step]) {
      expect(read('treatment_type_steps', id)?.treatment_type_organization_customizations_id).toBe(kept);
    }
    // The merged service has the duration from one device and the amount from the other.
    expect(read('treatment_type_organization_customizations', kept)).toMatchObject({
      amount: 50,
      default_duration_minutes: 45,
    });
  });
});

describe('what belongs to a deleted row', () => {
  it('goes with a treatment, but never an appointment, a document or money', () => {
    const { patient, treatment } = givenTreatment();
    const [tooth = '', appointment = '', document = '', lab = '', note = '', label = ''] = given(
      ['treatment_tooth_associations', { treatment_id: treatment, tooth_id: 'Tooth11' }],
      ['patient_appointments', { patient_profile_id: patient, treatment_id: treatment }],
      ['patient_documents', { patient_profile_id: patient, treatment_id: treatment }],
      ['lab_work_items', { treatment_id: treatment }],
      ['treatment_notes', { treatment_id: treatment }],
      ['treatment_labels', { organization_id: organizationId }],
    );
    // In a call of its own, since it needs the id of the label from the call before.
    const [labelled = ''] = given([
      'treatment_label_associations',
      { treatment_id: treatment, treatment_label_id: label },
    ]);
    const [payment = ''] = given([
      'transactions',
      { organization_id: organizationId, treatment_id: treatment, amount: 5 },
    ]);
    // The device that deletes does not know of the payment yet.
    expect(owner.send(['delete', 'treatments', treatment])).toMatchObject([{ code: 'does_not_fit' }]);
    expect(read('treatment_tooth_associations', tooth)).toBeDefined();

    // Money may also hang on the treatment by way of its lab work. Deleting the payment on the
    // treatment alone is then not enough, and both changes are refused until the payment on the
    // lab work goes too.
    const onLabWork = { organization_id: organizationId, lab_work_item_id: lab, amount: 5 };
    const [labPayment = ''] = given(['transactions', onLabWork]);
    const everything: Write[] = [
      ['delete', 'transactions', payment],
      ['delete', 'treatments', treatment],
    ];
    expect(owner.send(...everything)).toMatchObject([{ code: 'does_not_fit' }, { code: 'does_not_fit' }]);
    expect(owner.send(['delete', 'transactions', labPayment], ...everything)).toEqual([]);
    expect(read('treatment_tooth_associations', tooth)).toBeUndefined();
    expect(read('lab_work_items', lab)).toBeUndefined();
    expect(read('treatment_notes', note)).toBeUndefined();
    expect(read('treatment_label_associations', labelled)).toBeUndefined();
    // The link to the label went with the treatment, but the label belongs to the clinic.
    // Appointment and document stay as well and merely lose their treatment.
    expect(read('treatment_labels', label)).toBeDefined();
    expect(read('patient_appointments', appointment)).toMatchObject({ treatment_id: null });
    expect(read('patient_documents', document)).toMatchObject({ treatment_id: null });
  });

  it('stays without its category, also when a device that was offline still names that', () => {
    const clinicRow = { organization_id: organizationId };
    for (const [categories, table, named] of [
      ['treatment_type_categories', 'treatment_type_organization_customizations', 'treatment_types'],
      ['lab_service_categories', 'lab_services', 'labs'],
    ] as const) {
      const [category = '', other = ''] = given([categories, clinicRow], [categories, clinicRow]);
      // Each service gets a treatment type or a lab of its own. Two customizations of the same
      // type would be merged into one row, as tested above, and the cases here need separate ones.
      const makeService = (category_id: string) => {
        const [id = ''] = given([named, clinicRow]);
        const of = named === 'labs' ? { lab_id: id } : { treatment_type_id: id };
        return { ...clinicRow, ...of, category_id };
      };
      const [early = '', kept = ''] = given([table, makeService(category)], [table, makeService(other)]);
      expect(owner.send(['delete', categories, category])).toEqual([]);
      const late = randomUUID();
      expect(
        owner.send(['insert', table, late, makeService(category)], ['update', table, early, { category_id: category }]),
      ).toEqual([]);
      // Both the service that was there and the one that arrives late end without a category, and
      // the one in the other category keeps it. Naming a deleted category is no ground for a
      // refusal.
      expect([early, late, kept].map((id) => read(table, id)?.category_id)).toEqual([null, null, other]);
    }
  });

  it('is judged the same when it arrives late', () => {
    const { patient, treatment } = givenTreatment();
    const clinicRow = { organization_id: organizationId };
    const [wallet = '', category = '', label = ''] = given(
      ['wallets', clinicRow],
      ['expense_categories', clinicRow],
      ['patient_profile_labels', clinicRow],
    );
    const money = { ...clinicRow, kind: 'paid_by_organization_as_expense', amount: 5 };
    const [early = '', link = ''] = given(
      ['transactions', { ...money, wallet_id: wallet, expense_category_id: category }],
      ['patient_profile_label_associations', { patient_profile_id: patient, patient_profile_label_id: label }],
    );
    // The late rows below name what is deleted here. Each should end as the rows that were there
    // before did.
    owner.send(
      ['delete', 'wallets', wallet],
      ['delete', 'expense_categories', category],
      ['delete', 'patient_profile_labels', label],
      ['delete', 'treatments', treatment],
    );

    const [late, newPatient, lateLink] = [randomUUID(), randomUUID(), randomUUID()];
    expect(
      owner.send(
        ['insert', 'transactions', late, { ...money, wallet_id: wallet, expense_category_id: category }],
        ['insert', 'patient_profiles', newPatient, clinicRow],
        [
          'insert',
          'patient_profile_label_associations',
          lateLink,
          { patient_profile_id: newPatient, patient_profile_label_id: label },
        ],
      ),
    ).toEqual([]);
    for (const id of [early, late]) {
      // Early and late payment agree: the deleted wallet is taken off, while the deleted expense
      // category stays named in both.
      expect(read('transactions', id)).toMatchObject({ wallet_id: null, expense_category_id: category });
    }
    // A link to a deleted label is dropped without a refusal, so that the new patient in the same
    // transaction is saved. A note for a deleted treatment, further down, is refused instead,
    // since something written would be lost.
    for (const id of [link, lateLink]) expect(read('patient_profile_label_associations', id)).toBeUndefined();
    expect(read('patient_profiles', newPatient)).toBeDefined();

    expect(owner.send(['insert', 'treatment_notes', randomUUID(), { treatment_id: treatment }])).toMatchObject([
      { code: 'does_not_fit' },
    ]);
  });
});

describe('rights', () => {
  // Puts the change on top of the member's present row and applies it without a device, so that
  // rights can change between two sends.
  const setMember = (change: Partial<StoredRow<'user_organization_associations'>>) => {
    const id = clinic.members.doctor.memberId;
    const row = { ...read('user_organization_associations', id), ...change };
    applyChange(server.services, null, { table: 'user_organization_associations', id, row });
  };

  it('count as they are when the change arrives', () => {
    const doctor = deviceOf('doctor');
    const chair = (): Write => ['insert', 'chairs', randomUUID(), { organization_id: organizationId }];
    expect(doctor.send(chair())).toMatchObject([{ code: 'forbidden' }]);
    // The same device goes on; its rights are looked up for each change that arrives. A disabled
    // member loses them although the roles are still there.
    setMember({ roles: '["doctor","admin"]' });
    expect(doctor.send(chair())).toEqual([]);
    setMember({ disabled_at: at(9) });
    expect(doctor.send(chair())).toMatchObject([{ code: 'forbidden' }]);
  });

  it('leave a clinic that is due for deletion as it is, but for cancelled appointments', () => {
    const patient = givenPatient();
    const [appointment = ''] = given(['patient_appointments', { patient_profile_id: patient, status: 'scheduled' }]);
    const row = { ...read('organizations', organizationId), deletion_scheduled_for: at(9) };
    applyChange(server.services, null, { table: 'organizations', id: organizationId, row });
    expect(owner.send(['update', 'patient_profiles', patient, { note: 'a' }])).toMatchObject([{ code: 'forbidden' }]);
    // Appointments can still be cancelled, although the same owner may no longer write a note on a
    // patient.
    expect(
      owner.send(['update', 'patient_appointments', appointment, { status: 'cancelled', canceled_at: at(9) }]),
    ).toEqual([]);
  });

  it('in two clinics do not move a row from one to the other', async () => {
    const other = await server.makeClinic({ owner: ['owner'] });
    const membership = {
      organization_id: other.organizationId,
      user_id: clinic.members.owner.userId,
      roles: '["owner"]',
    };
    // The owner now has full rights in both clinics. Adding a chair in the other one passes, so
    // the refusals that follow come from moving a row and not from a lack of rights.
    applyChange(server.services, null, { table: 'user_organization_associations', id: randomUUID(), row: membership });
    const patient = givenPatient();
    const elsewhere = { organization_id: other.organizationId };
    expect(owner.send(['insert', 'chairs', randomUUID(), elsewhere])).toEqual([]);
    expect(owner.send(['update', 'patient_profiles', patient, elsewhere])).toMatchObject([{ code: 'other_clinic' }]);
    // An insert with the id of a patient in the first clinic is no way around the rule: it is
    // judged like the update.
    expect(owner.send(['insert', 'patient_profiles', patient, elsewhere])).toMatchObject([{ code: 'other_clinic' }]);
  });

  it("let somebody who sees no prices work on colleagues' treatments, and leave those prices and shares as they are", () => {
    // The doctor may add, edit and delete colleagues' treatments, but no override lets him see
    // their prices.
    for (const action of ['add', 'edit', 'delete']) {
      const allowed = { organization_id: organizationId, user_id: clinic.members.doctor.userId, effect: 'allow' };
      const row = { ...allowed, on: 'non_own_treatments', action, created_at: at(7) };
      applyChange(server.services, null, { table: 'permission_overrides', id: randomUUID(), row });
    }
    const owners = {
      patient_profile_id: givenPatient(),
      assigned_organization_member_id: clinic.members.owner.memberId,
    };
    const price = { amount: 120, currency: 'USD', assigned_organization_member_profit_share: 0.4 };
    const [treatment = ''] = given(['treatments', { ...owners, ...price }]);
    const [tooth = ''] = given(['treatment_tooth_associations', { treatment_id: treatment, tooth_id: 'Tooth11' }]);
    const doctor = deviceOf('doctor');
    const added = randomUUID();
    const edit = { notes: 'ب', starts_at: at(9), assigned_organization_member_id: null };
    expect(
      doctor.send(
        ['update', 'treatments', treatment, edit],
        ['delete', 'treatment_tooth_associations', tooth],
        ['insert', 'treatment_tooth_associations', randomUUID(), { treatment_id: treatment, tooth_id: 'Tooth12' }],
        ['insert', 'treatments', added, owners],
        ['insert', 'treatment_tooth_associations', randomUUID(), { treatment_id: added, tooth_id: 'Tooth13' }],
      ),
    ).toEqual([]);
    // Price and share stay though the edit takes the treatment away from its member.
    expect(read('treatments', treatment)).toMatchObject({ ...edit, ...price });
    const last = { assigned_organization_member_profit_share: 0.4 };
    // The doctor sent no share, and the new treatment has the 0.4 of the owner's other treatment,
    // with the price left empty. Setting an amount himself is forbidden. A treatment without a
    // member gets the same share once it is assigned to the owner.
    expect(read('treatments', added)).toMatchObject({ ...owners, amount: null, currency: null, ...last });
    expect(doctor.send(['update', 'treatments', added, { amount: 5 }])).toMatchObject([{ code: 'forbidden' }]);
    const [unassigned = ''] = given(['treatments', { ...owners, assigned_organization_member_id: null }]);
    const { assigned_organization_member_id } = owners;
    expect(doctor.send(['update', 'treatments', unassigned, { assigned_organization_member_id }])).toEqual([]);
    expect(read('treatments', unassigned)).toMatchObject({ ...owners, ...last });
  });

  it('decide what a refusal tells', () => {
    const [patient = ''] = given(['patient_profiles', { organization_id: organizationId, first_name: 'سامر' }]);
    const change: Write = ['update', 'patient_profiles', patient, { gender: 'x' }];
    expect(owner.send(change)[0]?.message).toContain('(سامر)');
    // The sender is a user outside the clinic. The same wrong change is refused for him too, but
    // without the patient's name, which he may not learn from an error.
    expect(makeDevice(() => server.services, randomUUID()).send(change)[0]?.message).not.toContain('سامر');
  });

  it("move a wallet's own money only with the rights for wallets, whatever treatment the row names", () => {
    // Assigned to the doctor, so that he may record payments for it. The checks below show that
    // this reaches no further than payments.
    const [treatment = ''] = given([
      'treatments',
      { patient_profile_id: givenPatient(), assigned_organization_member_id: clinic.members.doctor.memberId },
    ]);
    const doctor = deviceOf('doctor');
    const payment = { organization_id: organizationId, treatment_id: treatment, amount: 5 };
    const paid = { ...payment, kind: 'paid_by_patient_to_organization' };
    const id = randomUUID();
    expect(doctor.send(['insert', 'transactions', id, paid])).toEqual([]);
    for (const kind of [
      'added_to_organization_capital',
      'deducted_from_organization_capital',
      'transferred_out_of_wallet',
      'transferred_into_wallet',
    ]) {
      const moved = { ...payment, kind };
      // Three ways lead to such a row: adding it, turning a payment into it, and turning it into a
      // payment. All are forbidden for each kind. The row for the third is written to the store
      // directly, since the doctor can't add it.
      expect(doctor.send(['insert', 'transactions', randomUUID(), moved]), kind).toMatchObject([{ code: 'forbidden' }]);
      expect(doctor.send(['update', 'transactions', id, { kind }]), kind).toMatchObject([{ code: 'forbidden' }]);
      const owners = randomUUID();
      store.transaction(() => rows.write('transactions', { ...moved, id: owners }));
      const back = { kind: paid.kind };
      expect(doctor.send(['update', 'transactions', owners, back]), kind).toMatchObject([{ code: 'forbidden' }]);
    }
    // The refusals have left the payment as it was, and the doctor can still correct its amount.
    expect(doctor.send(['update', 'transactions', id, { amount: 6 }])).toEqual([]);
    expect(read('transactions', id)).toMatchObject({ ...paid, amount: 6 });
  });

  it('are not gained by taking a treatment over in the same transaction', () => {
    const { treatment } = givenTreatment();
    const doctor = deviceOf('doctor');
    const payment = { organization_id: organizationId, treatment_id: treatment, amount: 5 };
    // Rights are judged by the treatment as it was before the transaction, when it was the
    // owner's. Were the first change to count for the second, anybody could take a treatment over
    // just to record money on it.
    expect(
      doctor.send(
        ['update', 'treatments', treatment, { assigned_organization_member_id: clinic.members.doctor.memberId }],
        ['insert', 'transactions', randomUUID(), payment],
      ),
    ).toMatchObject([{ code: 'forbidden' }, { code: 'forbidden' }]);
  });
});

it('keeps the price of a treatment in the currency in which a patient has paid, and takes the rest of the change', () => {
  const [treatment = ''] = given([
    'treatments',
    {
      patient_profile_id: givenPatient(),
      assigned_organization_member_id: clinic.members.doctor.memberId,
      amount: 100,
      currency: 'USD',
    },
  ]);
  const [doctor, inPounds] = [deviceOf('doctor'), { amount: 1_300_000, currency: 'SYP_adjusted2026' }];
  const pay = { organization_id: organizationId, treatment_id: treatment, amount: 40, currency: 'USD' };
  // An expense of the clinic in dollars doesn't bind the price: the currency can still go to EUR
  // and back. Only the patient's payment below does.
  given(['transactions', { ...pay, kind: 'paid_by_organization_as_expense' }]);
  expect(doctor.send(['update', 'treatments', treatment, { currency: 'EUR' }])).toEqual([]);
  expect(doctor.send(['update', 'treatments', treatment, { currency: 'USD' }])).toEqual([]);

  given(['transactions', { ...pay, kind: 'paid_by_patient_to_organization' }]);
  const refused = doctor.send(['update', 'treatments', treatment, { ...inPounds, notes: 'لون A2' }]);
  expect(refused).toMatchObject([{ code: 'does_not_fit' }]);
  // Amount and currency are held back together. Taking the amount alone would turn 1,300,000
  // pounds into as many dollars. The note is stored, and a new amount in the currency of the
  // payment passes.
  expect(read('treatments', treatment)).toMatchObject({ amount: 100, currency: 'USD', notes: 'لون A2' });
  expect(doctor.send(['update', 'treatments', treatment, { amount: 90, currency: 'USD' }])).toEqual([]);
});

it('answers over the network as a device expects it', async () => {
  const { api } = clinic.members.owner;
  const good: Write = ['insert', 'chairs', randomUUID(), { organization_id: organizationId, name: 'الكرسي ١' }];
  expect(await api.sync.upload.mutate(owner.draft(good))).toEqual({ result: { status: 'success', refused: [] } });
  // A table that the server doesn't know gives a refusal within a normal answer and not a failed
  // request, so the device can move on to its next change.
  const unknown = owner.draft(['insert', 'no_such_table', 'x', { name: 'a' }]);
  expect(await api.sync.uploadTransactional.mutate(unknown)).toMatchObject({
    result: { refused: [{ code: 'unknown_table' }] },
  });
});

it('keeps little of names as long as texts, and the queue behind them moves on', async () => {
  const { api } = clinic.members.owner;
  const long = 'x'.repeat(10_000);
  // The long name stands once for the table, once for the row and once for a column. Each of these
  // can find its way into a refusal.
  const writes: Write[] = [
    ['insert', long, randomUUID(), {}],
    ['insert', 'transactions', long, {}],
    ['insert', 'transactions', randomUUID(), { [long]: 1 }],
  ];
  for (const write of writes) {
    const { result } = await api.sync.upload.mutate(owner.draft(write));
    expect(result.refused).toHaveLength(1);
    // The whole answer is shorter than a tenth of the name sent, so the refusal can't repeat it in
    // full.
    expect(JSON.stringify(result).length).toBeLessThan(1000);
  }
});
