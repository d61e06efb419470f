/*
 * Checks what a row becomes when it was changed on the restored server and devices also return
 * their own state of it. Each case writes a row as the copy has it, then plays its steps in the
 * order in which they arrive, which may differ from the hours at which the changes were made. The
 * steps go either through the usual upload or through restoreRows, and the row that is left is
 * compared.
 */
import { randomUUID } from 'node:crypto';
import type { TableName } from '@quorvelane/domain/tables';
import { afterAll, expect, it } from 'vitest';
import { makeDevice } from '../test/makeDevice.ts';
import { startTestServer } from '../test/startTestServer.ts';
import { restoreRows } from './restoreRows.ts';

const server = await startTestServer();
const { organizationId, members } = await server.makeClinic({ rana: ['owner'] });
afterAll(() => server.stop());
const { rows, store } = server.services;
const colleague = makeDevice(() => server.services, members.rana.userId);

/**
 * Two digits for each hour, since mergeRow compares times as strings.
 */
const at = (hour: number) => `2026-03-01T${String(hour).padStart(2, '0')}:00:00.000Z`;
type Values = Record<string, unknown>;
type Step = { hour: number } & ({ changes: Values } | { returns: Values; operation?: number });
type Case = [name: string, row: Values, steps: Step[], expected: Values];

/** Each row was last changed at 1, before the copy; devices return the whole row as they had it from the former server. */
const run = (table: TableName, row: Values, steps: readonly Step[]) => {
  const id = randomUUID();
  store.transaction(() => rows.write(table, { ...row, updated_at: at(1), id } as never));
  // Read after the row was written and before any step: the row counts as part of the copy, and
  // what the steps write comes after it.
  const gap = store.sqlite.prepare<[], number>('select max(id) from sync_operations').pluck().get() as number;
  for (const { hour, ...step } of steps) {
    const updated_at = at(hour);
    if ('changes' in step) {
      expect(colleague.send(['update', table, id, { ...step.changes, updated_at }])).toEqual([]);
      continue;
    }
    // Built on the row of the copy and not on the present one: the returning device knows nothing
    // of the changes made here.
    const kept = { table_name: table, id, value: { ...row, ...step.returns, updated_at } };
    // Without an operation it stays undefined, and mergeRow goes by the times. With 2 and then 1,
    // as in one case, it compares 1 - 2 = -1: the second return is older, although its hour is
    // later.
    const operation = step.operation && gap + step.operation;
    expect(restoreRows(server.services, members.rana.userId, [{ ...kept, operation }], gap)).toEqual([]);
  }
  return rows.read(table, id) as Values | undefined;
};

// Treatments and visits name only this patient, through whom they belong to the clinic, so it has
// to be there first.
store.transaction(() => rows.write('patient_profiles', { id: 'layan', organization_id: organizationId }));

it.each<Case>([
  [
    'a correction that a colleague had missed, who came first and wrote a note',
    { amount: 50 },
    [
      { hour: 4, changes: { notes: 'حساس' } },
      { hour: 2, returns: { amount: 80 } },
    ],
    { amount: 80, notes: 'حساس', updated_at: at(4) },
  ],
  [
    'the later of two corrections, which was made since',
    { amount: 50 },
    [
      { hour: 4, changes: { amount: 60 } },
      { hour: 2, returns: { amount: 80, notes: 'حساس' } },
    ],
    { amount: 60, notes: 'حساس' },
  ],
  [
    'the later of two corrections, which the server had lost',
    { amount: 50 },
    [
      { hour: 2, changes: { amount: 60 } },
      { hour: 3, returns: { amount: 80 } },
    ],
    { amount: 80 },
  ],
  [
    'an amount in its own currency',
    { amount: 50 },
    [
      { hour: 4, changes: { amount: 45, currency: 'EUR' } },
      { hour: 2, returns: { amount: 80 } },
    ],
    { amount: 45, currency: 'EUR' },
  ],
  [
    'what was corrected back, though a device has only the first correction',
    { amount: 50 },
    [
      { hour: 3, returns: {} },
      { hour: 2, returns: { amount: 500 } },
    ],
    { amount: 50 },
  ],
  [
    'what was written without a network, and arrived after a later change',
    { amount: 50 },
    [
      { hour: 2, returns: { amount: 80, notes: 'حساس' }, operation: 2 },
      { hour: 3, returns: { amount: 80 }, operation: 1 },
    ],
    { amount: 80, notes: 'حساس' },
  ],
  [
    'the price that only an older device knows',
    { notes: 'أول' },
    [
      { hour: 3, returns: { notes: 'ثانٍ', currency: null } },
      { hour: 2, returns: { notes: 'أول', amount: 80 } },
    ],
    { notes: 'ثانٍ', amount: 80 },
  ],
])('keeps %s', (_, row, steps, expected) => {
  // A case may override the currency. Returned rows carry it too, so 80 USD of hour 2 meets 45 EUR
  // of hour 4, and both columns stay as they are.
  const treatment = { patient_profile_id: 'layan', currency: 'USD', ...row };
  expect(run('treatments', treatment, steps)).toMatchObject(expected);
});

it('keeps both times of a visit that two people have moved', () => {
  const visit = { patient_profile_id: 'layan', starts_at: at(8), ends_at: at(9), status: 'scheduled' };
  const moved = { hour: 2, returns: { starts_at: at(12), ends_at: at(13) } };
  const note = { hour: 4, changes: { notes: 'اتصل' } };
  // Only the note was changed here, so both times are still as in the copy and the device's 12 and
  // 13 are taken.
  expect(run('patient_appointments', visit, [note, moved])).toMatchObject({ ...moved.returns, notes: 'اتصل' });
  const longer = { hour: 4, changes: { ends_at: at(10) } };
  // Here ends_at was changed at 4 and the device's row is of 2, which gives -1, while the
  // untouched starts_at gives 1. The least counts for the whole group, so the visit stays at 8 to
  // 10 and doesn't become 12 to 10.
  expect(run('patient_appointments', visit, [longer, moved])).toMatchObject({ starts_at: at(8), ends_at: at(10) });
});

it('keeps what two people have entered in one list', () => {
  const lab = { organization_id: organizationId, phone_numbers: '["1"]' };
  const steps = [
    { hour: 4, changes: { phone_numbers: ['1', '2'] } },
    { hour: 2, returns: { phone_numbers: '["1","3"]' } },
  ];
  // Sorted, since only the content of the merged list matters: neither the later 2 nor the earlier
  // 3 may be missing.
  expect(JSON.parse(String(run('labs', lab, steps)?.phone_numbers)).toSorted()).toEqual(['1', '2', '3']);
});
