/*
 * Checks that an answer to a sender gives away nothing that the sender may not read. One clinic is
 * filled while the module loads; each guess then sends a right and a wrong value for the same
 * hidden fact, and the answers and the traces in the logs must be equal. Further tests cover
 * restoring, the wording of refusals, and devices that send the same changes twice. The rows are
 * shared, and huda gains rights in the last test, so the guesses have to run before it.
 */
import { randomUUID } from 'node:crypto';
import type { TableName } from '@quorvelane/domain/tables';
import { afterAll, describe, expect, it } from 'vitest';
import { restoreRows } from '../restore/restoreRows.ts';
import { stableId } from '../store/stableId.ts';
import { makeDevice, type Write } from '../test/makeDevice.ts';
import { startTestServer } from '../test/startTestServer.ts';
import { applyChange } from './applyChange.ts';

/**
 * Started at the top level and not in beforeAll, because the table of guesses below needs the ids
 * while the tests are still being collected.
 */
const server = await startTestServer();
afterAll(() => server.stop());
const { rows, store } = server.services;

const { members, organizationId } = await server.makeClinic({
  rana: ['doctor'],
  sami: ['doctor'],
  // Sees treatments without their prices, and no money.
  huda: [],
  // Sees the team and the catalogue, nothing else.
  idle: [],
});
const at = (hour: number) => `2026-03-01T${String(hour).padStart(2, '0')}:00:00.000Z`;
/**
 * Writes a row directly, with no sender named. The values may replace both times, but id comes
 * last and can't be replaced. Unless told otherwise a row was updated at hour 8, which the
 * restoring test relies on.
 */
const stored = (table: TableName, values: Record<string, unknown>): string => {
  const id = randomUUID();
  store.transaction(() => rows.write(table, { created_at: at(7), updated_at: at(8), ...values, id } as never));
  return id;
};
const clinic = { organization_id: organizationId };
const allowHuda = (on: string, action: string) =>
  applyChange(server.services, null, {
    table: 'permission_overrides',
    id: randomUUID(),
    row: { ...clinic, user_id: members.huda.userId, on, action, effect: 'allow', created_at: at(7) },
  });
allowHuda('patients', 'view');
allowHuda('non_own_treatments', 'read_basic');
const patient = { patient_profile_id: stored('patient_profiles', { ...clinic, first_name: 'سامر' }) };
const ranas = { ...patient, assigned_organization_member_id: members.rana.memberId };
const treatment = stored('treatments', { ...ranas, amount: 120, currency: 'USD', notes: 'حشوة' });
/**
 * Differs from the treatment above in having no amount, so the two make a pair for guessing
 * whether there is a price.
 */
const unpriced = stored('treatments', ranas);
const payment = stored('transactions', { ...clinic, treatment_id: treatment, amount: 50, currency: 'USD' });
const credited = { ...clinic, ...patient, kind: 'paid_by_patient_as_credit', currency: 'USD', paid_at: at(8) };
/**
 * The kind after the spread replaces the one for credit, so this is the payment out of which a
 * guess tries to make credit.
 */
const received = stored('transactions', {
  ...credited,
  kind: 'paid_by_patient_to_organization',
  treatment_id: treatment,
  amount: 50,
});
/**
 * Drawn once, so that the right and the wrong guess name the same rows and differ in the amount
 * alone.
 */
const [conversion, credit] = [randomUUID(), randomUUID()];
const appointment = stored('patient_appointments', { ...ranas, starts_at: at(10), ends_at: at(11), notes: 'قلع' });
const ranasTask = { ...clinic, assigned_organization_member_id: members.rana.memberId };
const task = stored('todos', { ...ranasTask, description: 'اتصال خاص', notes: 'مساءً' });
const invite = stored('user_organization_invites', { ...clinic, code: '123456', status: 'pending' });
/**
 * The id is derived from clinic, user, resource and action, so somebody who knows these can work
 * it out and ask whether such a row exists.
 */
const may = (userId: string, resource: string, action: string) =>
  stableId('resolved_permissions', organizationId, userId, resource, action);

const count = (sql: string) => store.sqlite.prepare(sql).pluck().get() as number;
/** All that a sender could notice of a transaction, or hear of it from a colleague. */
const traceOf = (userId: string, ...writes: Write[]) => {
  // The highest id shows whether operations were added for other devices to fetch; coalesce turns
  // the null of an empty table into 0.
  const sums = () => [
    count('select count(*) from audit_log'),
    count('select count(*) from refused_uploads'),
    count('select coalesce(max(id), 0) from sync_operations'),
  ];
  const before = sums();
  const refused = makeDevice(() => server.services, userId).send(...writes);
  const after = sums();
  // Traces are differences, so what earlier guesses left behind doesn't count. If a guess adds one
  // refused upload and nothing else, they are 0, 1, 0.
  return {
    answer: refused.map(({ code, message }) => [code, message]),
    traces: after.map((sum, i) => sum - (before[i] ?? 0)),
  };
};

/**
 * A parameter of type never lets each guess declare its value as it likes; the test casts when it
 * calls.
 */
type Guess = (value: never) => Write[];
describe('an answer is the same for a right and a wrong guess', () => {
  // Each case holds a name, the sender, the right value, the wrong one and the writes made of
  // either. A right guess often changes nothing, as 120 for a price of 120, and must still not
  // pass more quietly than 121. For the appointment, which starts at hour 10, an end at 12 is
  // possible and one at 9 is not, so a different complaint would reveal the start.
  it.each<[string, keyof typeof members, unknown, unknown, Guess]>([
    ['of a price', 'huda', 120, 121, (amount) => [['update', 'treatments', treatment, { amount }]]],
    [
      'of a price among what may be changed',
      'huda',
      120,
      121,
      (amount) => [['update', 'treatments', treatment, { notes: 'حشوة', amount }]],
    ],
    [
      'of a price that is sent as an addition',
      'huda',
      120,
      121,
      (amount) => [['insert', 'treatments', treatment, { amount }]],
    ],
    ['whether there is a price', 'huda', unpriced, treatment, (id) => [['update', 'treatments', id, { amount: null }]]],
    ['of a payment', 'huda', 50, 51, (amount) => [['update', 'transactions', payment, { amount }]]],
    [
      'of a payment that is sent as an addition',
      'huda',
      50,
      51,
      (amount) => [['insert', 'transactions', payment, { ...clinic, treatment_id: treatment, amount }]],
    ],
    [
      'of a payment out of which credit is made',
      'huda',
      50,
      51,
      (amount) => [
        ['insert', 'payment_groups', conversion, { ...clinic, kind: 'credit_conversion' }],
        ['insert', 'transactions', credit, { ...credited, payment_group_id: conversion, amount }],
        ['delete', 'transactions', received],
      ],
    ],
    [
      'of an appointment’s start',
      'idle',
      at(12),
      at(9),
      (ends_at) => [['update', 'patient_appointments', appointment, { ends_at }]],
    ],
    ['of a colleague’s task', 'idle', 'مساءً', 'صباحًا', (notes) => [['update', 'todos', task, { notes }]]],
    [
      'of an invitation’s code',
      'rana',
      '123456',
      '123457',
      (code) => [['update', 'user_organization_invites', invite, { code }]],
    ],
    [
      'of a colleague’s rights',
      'idle',
      may(members.rana.userId, 'patients', 'add'),
      may(members.rana.userId, 'insights', 'view'),
      (id) => [['update', 'resolved_permissions', id, { action: 'x' }]],
    ],
  ])('%s', (_, who, right, wrong, guess) => {
    const { userId } = members[who];
    const [hit, miss] = [right, wrong].map((value) => traceOf(userId, ...guess(value as never)));
    expect(hit).toEqual(miss);
    // Two empty answers would be equal as well, but would mean that both guesses were accepted.
    expect(hit?.answer).not.toEqual([]);
  });
});

it('refuses to bring back a hidden row, whatever its age, so that nobody can guess that', () => {
  // The stored task was updated at hour 8, so the three copies are older, equally old and newer. A
  // differing answer would let the sender narrow down that time.
  const answers = [at(6), at(8), at(9)].map((updated_at) => {
    const value = { ...ranasTask, description: 'اتصال', updated_at };
    return restoreRows(server.services, members.idle.userId, [{ table_name: 'todos', id: task, value }]);
  });
  expect(answers).toEqual([[0], [0], [0]]);
});

it('names nothing in a refusal that the sender can’t read', () => {
  // Huda may view patients, so the patient's name may appear; the task is Rana's, and its
  // description must not reach Sami.
  const [refused] = makeDevice(() => server.services, members.huda.userId).send(['delete', 'treatments', treatment]);
  expect(refused?.message).toContain('(سامر)');
  const [hidden] = makeDevice(() => server.services, members.sami.userId).send(['delete', 'todos', task]);
  expect(hidden?.message).not.toContain('اتصال خاص');
});

describe('an honest device', () => {
  /** Its database has no name by which the server could tell that it has all this already. */
  const sendTwice = (userId: string, ...writes: Write[]) => {
    const device = makeDevice(() => server.services, userId);
    const [transaction] = device.draft(...writes).transactions;
    // Only the changes are taken from the draft, and the transaction is given a plain id, so the
    // server has to recognise the repetition by the content of the rows.
    const request = { transactions: [{ id: 1, changes: transaction?.changes ?? [] }] };
    const first = device.deliver(request);
    const history = count('select count(*) from audit_log');
    expect(device.deliver(request)).toEqual(first);
    expect(count('select count(*) from audit_log')).toBe(history);
    return first;
  };

  it('may say again what it knows', () => {
    // Both values equal what the treatment already holds, so a sender with no right to edit it is
    // still not refused.
    const known = { notes: 'حشوة', assigned_organization_member_id: members.rana.memberId };
    expect(sendTwice(members.huda.userId, ['update', 'treatments', treatment, known])).toEqual([]);
  });

  it('may add again what it gets only in part, or not at all', () => {
    const { userId } = members.huda;
    // The right is granted only here. Huda can add a price that she doesn't get back, so the
    // result is read from the server's rows and not from her device.
    allowHuda('non_own_treatments', 'add');
    const priced = randomUUID();
    expect(sendTwice(userId, ['insert', 'treatments', priced, { ...ranas, amount: 70, currency: 'USD' }])).toEqual([]);
    expect(rows.read('treatments', priced)?.amount).toBe(70);

    // The payment goes one step further: it belongs to the treatment just added, and she sees no
    // money at all.
    allowHuda('non_own_transactions', 'add');
    const paid = randomUUID();
    const values = { ...clinic, treatment_id: priced, amount: 70, currency: 'USD' };
    expect(sendTwice(userId, ['insert', 'transactions', paid, values])).toEqual([]);
    expect(rows.read('transactions', paid)?.amount).toBe(70);
  });
});
