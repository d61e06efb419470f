/*
 * Sends uploads of hundreds to thousands of rows through uploadInSteps to a running test server,
 * and watches from outside what is stored while they are under way. Most tests start an upload
 * without awaiting it, then hand the turn back with setImmediate and count rows until it ends, so
 * that half-done states become visible. Imports may arrive in parts, whereas payments and refused
 * uploads must show no part at all. The tests share one server and one clinic, so rows and history
 * pile up from test to test. Their order therefore matters, and separate labels keep most of the
 * counts apart.
 */
import { randomUUID } from 'node:crypto';
import { DAY_MS } from '@quorvelane/domain/durations';
import type { UploadTransaction } from '@quorvelane/domain/upload';
import { afterAll, expect, it, vi } from 'vitest';
import { readTimeline } from '../audit/readTimeline.ts';
import { rightsOf } from '../rights/rightsOf.ts';
import { makeDevice, type Write } from '../test/makeDevice.ts';
import { startTestServer } from '../test/startTestServer.ts';
import { uploadInSteps } from './upload.ts';

const server = await startTestServer();
/**
 * Rana uploads for this clinic. Sami's clinic has two uses: it saves chairs while an upload runs,
 * and its id serves as a foreign one that Rana may not write to.
 */
const { members, organizationId } = await server.makeClinic({ rana: ['owner'] });
const other = await server.makeClinic({ sami: ['owner'] });
afterAll(() => server.stop());

const { rows } = server.services;
const { userId } = members.rana;
const device = makeDevice(() => server.services, userId);
const colleague = makeDevice(() => server.services, other.members.sami.userId);
const at = '2026-03-01T09:00:00.000Z';
const times = { created_at: at, updated_at: at };

/**
 * The drafted transaction is kept apart from its sending, so that a test can send the very same
 * one again after a cut or a refusal.
 */
const draft = (writes: readonly Write[]) => device.draft(...writes).transactions[0] as UploadTransaction;
/**
 * Without a signal of its own, a call gets one from a fresh controller that nobody aborts.
 */
const send = (transaction: UploadTransaction, signal = new AbortController().signal) =>
  uploadInSteps(server.services, userId, transaction, signal);

/**
 * Makes 1 + 2 × count writes: the label, then the patients, then one association for each. For
 * 1000 patients that is 2001. The associations come after all patients, so an upload cut off
 * half-way could leave patients without a label if it simply followed this order.
 */
const importOf = (count: number, label: string): Write[] => {
  const labelId = randomUUID();
  const ids = Array.from({ length: count }, () => randomUUID());
  return [
    ['insert', 'patient_profile_labels', labelId, { organization_id: organizationId, label, ...times }],
    ...ids.map(
      (id): Write => ['insert', 'patient_profiles', id, { organization_id: organizationId, first_name: label }],
    ),
    ...ids.map(
      (id): Write => [
        'insert',
        'patient_profile_label_associations',
        randomUUID(),
        { patient_profile_id: id, patient_profile_label_id: labelId, ...times },
      ],
    ),
  ];
};
const readHistory = () => {
  const rights = rightsOf(rows, userId, organizationId);
  return rights && readTimeline(server.services, rights, { cursor: null, limit: 500 });
};
/**
 * Gives the number of patients with this first name and, of these, the number with exactly one
 * association. A doubled association lowers the second number just as a missing one does.
 */
const countOf = (label: string) => {
  const patients = rows.find('patient_profiles', { organization_id: organizationId, first_name: label });
  const labelled = patients.filter(
    ({ id }) => rows.find('patient_profile_label_associations', { patient_profile_id: id }).length === 1,
  );
  return [patients.length, labelled.length];
};

/** Lets another clinic save something in each turn, until the work is done. */
const workBeside = async (work: Promise<unknown>) => {
  let isDone = false;
  const saved: number[] = [];
  // The rejection is swallowed here only so that the loop below ends. The test awaits the same
  // promise itself and still sees the error.
  void work
    .catch(() => undefined)
    .finally(() => {
      isDone = true;
    });
  // Each round makes one write for the other clinic, notes how many patients have arrived and then
  // gives way. Without setImmediate the loop would hold the thread, and the upload could not go
  // on.
  while (!isDone) {
    const chair = { organization_id: other.organizationId, name: 'اليمين' };
    expect(colleague.send(['insert', 'chairs', randomUUID(), chair])).toEqual([]);
    saved.push(countOf('استيراد')[0] ?? 0);
    await new Promise((resolve) => setImmediate(resolve));
  }
  // The number of different counts seen, not of rounds. Work done in one piece would show hardly
  // more than the count before and the count after.
  return new Set(saved).size;
};

it('lets others work while an import is applied, which is still one entry in the history', async () => {
  const sent = send(draft(importOf(1000, 'استيراد')));
  expect(await workBeside(sent)).toBeGreaterThan(10);
  expect(await sent).toEqual([]);
  expect(countOf('استيراد')).toEqual([1000, 1000]);
  const page = readHistory();
  // Of the 2001 changes 200 are listed, and 2001 - 200 = 1801 are passed over under a single
  // batch. The exact numbers hold only while the clinic's history contains nothing else, so this
  // test has to come first.
  expect([page?.rows.length, Object.values(page?.passedOver ?? {}), page?.nextCursor]).toEqual([200, [1801], null]);
});

it('lets others work while long notes of some patients are taken in', async () => {
  // The label is that of the import above, because workBeside counts by it: the count climbs from
  // 1000 to 1120. That would spoil the exact 1000 there if this test ran earlier. The weight lies
  // in the text, 120 × 50,000 characters, not in the number of rows.
  const patient = { organization_id: organizationId, first_name: 'استيراد', note: 'x'.repeat(50_000) };
  const writes = Array.from({ length: 120 }, (): Write => ['insert', 'patient_profiles', randomUUID(), patient]);
  const sent = send(draft(writes));
  expect(await workBeside(sent)).toBeGreaterThan(5);
  expect(await sent).toEqual([]);
});

it('goes on where it was cut off, doubles nothing, and is still one entry in the history', async () => {
  const transaction = draft(importOf(1000, 'انقطاع'));
  const abort = new AbortController();
  const cutOff = send(transaction, abort.signal);
  // Waits until a part is stored, so that the abort falls in the middle of the import and not
  // before its first step.
  while ((countOf('انقطاع')[0] ?? 0) < 100) await new Promise((resolve) => setImmediate(resolve));
  abort.abort();
  await expect(cutOff).rejects.toThrow('aborted');
  const [patients = 0, labelled] = countOf('انقطاع');
  // Every patient that has arrived already has its association, although the draft lists all
  // associations last. A cut therefore leaves no half-labelled patients.
  expect([patients < 1000, labelled]).toEqual([true, patients]);
  const addChair: Write = ['insert', 'chairs', randomUUID(), { organization_id: organizationId, name: 'اليسار' }];
  // A chair saved between the two halves. It shows that the history still joins both halves
  // although something else lies between them.
  expect(makeDevice(() => server.services, userId).send(addChair)).toEqual([]);
  expect(await send(transaction)).toEqual([]);
  expect(countOf('انقطاع')).toEqual([1000, 1000]);

  // Whoever adds to what has arrived can't hide that in the earlier entry.
  const { changes } = draft([['delete', 'chairs', addChair[2]]]);
  // The same transaction comes a third time, now with one more change at its end. What is known is
  // not applied again, but the deletion is.
  expect(await send({ ...transaction, changes: [...transaction.changes, ...changes] })).toEqual([]);

  const { rows: entries = [], passedOver } = readHistory() ?? {};
  // The newest come first: the deletion, the chair, then the import. The import stands below the
  // chair although its second half was applied after it.
  const [deleted, added, { batch_id } = { batch_id: '' }] = entries;
  const shown = entries.filter((entry) => entry.batch_id === batch_id);
  expect([deleted?.operation, added?.operation, shown.length, passedOver?.[batch_id]]).toEqual([
    ...['DELETE', 'INSERT'],
    ...[200, 1801],
  ]);
});

it('takes in a payment for hundreds of treatments whole or not at all', async () => {
  const [patient, group] = [randomUUID(), randomUUID()];
  const own = { organization_id: organizationId, ...times };
  const paid = { ...own, kind: 'paid_by_patient_as_credit', amount: 5, currency: 'USD', paid_at: at };
  const row = { ...paid, patient_profile_id: patient, payment_group_id: group };
  const ids = Array.from({ length: 900 }, () => randomUUID());
  const writes = [
    ['insert', 'patient_profiles', patient, { organization_id: organizationId, first_name: 'هالة' }],
    ['insert', 'payment_groups', group, { ...own, kind: 'patient_payment' }],
    ...ids.map((id) => ['insert', 'transactions', id, row]),
  ] as Write[];
  // Collects every count of rows in the group with this date that can be seen between two turns.
  // An empty answer is an array and so truthy, which ends the loop for accepted uploads as well.
  const countsWhile = async (work: Promise<unknown>, paid_at: string) => {
    const seen = new Set<number>();
    let refused: unknown;
    void work.then((answer) => {
      refused = answer;
    });
    do {
      await new Promise((resolve) => setImmediate(resolve));
      seen.add(rows.find('transactions', { payment_group_id: group, paid_at }).length);
    } while (!refused);
    // Zero is dropped, as it only means that nothing has happened yet. If [900] is left, no turn
    // saw a part of the payment.
    return [refused, [...seen].filter(Boolean)];
  };
  expect(await countsWhile(send(draft(writes)), at)).toEqual([[], [900]]);
  const paid_at = '2026-02-01T09:00:00.000Z';
  // Looking for the new date makes the count start at 0 again, so a half-applied correction would
  // show as a number between 0 and 900.
  const corrected = ids.map((id): Write => ['update', 'transactions', id, { paid_at }]);
  expect(await countsWhile(send(draft(corrected)), paid_at)).toEqual([[], [900]]);

  // A device also deletes the amounts in other currencies that the server has converted.
  const ofEach = (id: string): Write[] => [
    ...Array.from({ length: 4 }, (): Write => ['delete', 'transaction_other_currency_amounts', randomUUID()]),
    ['delete', 'transactions', id],
  ];
  // 900 × 5 + 1 = 4501 deletions. The ids of the amounts are made up here, so 3600 of them name
  // rows that do not exist, which must not get the upload refused.
  expect(await send(draft([...ids.flatMap(ofEach), ['delete', 'payment_groups', group]]))).toEqual([]);
  expect(rows.find('transactions', { payment_group_id: group })).toEqual([]);
  // The patient is still there and is left out. The group and its 900 payments come back under the
  // ids that were just deleted.
  expect(await send(draft(writes.slice(1)))).toEqual([]);

  // The spy still calls the real method and only records it. 99 rows join a group that already has
  // 900, and fewer than ten readings of that group mean that it is not read anew for each row.
  const find = vi.spyOn(rows, 'find');
  const more = Array.from({ length: 99 }, (): Write => ['insert', 'transactions', randomUUID(), row]);
  expect(await send(draft(more))).toEqual([]);
  const readings = find.mock.calls.filter(([table, where]) => table === 'transactions' && 'payment_group_id' in where);
  expect(readings.length).toBeLessThan(10);
  find.mockRestore();

  // Everybody else would wait for it.
  const other = { ...row, payment_group_id: randomUUID() };
  const endless: Write[] = [
    ['insert', 'payment_groups', other.payment_group_id, { ...own, kind: 'patient_payment' }],
    ...Array.from({ length: 4000 }, (): Write => ['insert', 'transactions', randomUUID(), other]),
  ];
  const refused = await send(draft(endless));
  // One refusal for each write, the group and its 4000 rows. A payment cannot be applied in parts,
  // so one this large is turned down whole.
  expect(refused).toHaveLength(4001);
  expect(refused[0]?.message).toContain('أكبر مما يتسع له الخادم');
});

it('takes in payments for thousands of treatments without keeping everybody waiting for long', async () => {
  const own = { organization_id: organizationId, ...times };
  const [patient, crown, bridge, inEuros, transfers] = [1, 2, 3, 4, 5].map(() => randomUUID());
  const treatment = { patient_profile_id: patient, amount: 9, currency: 'USD', ...times };
  const setUp = [
    ['insert', 'patient_profiles', patient, { organization_id: organizationId, first_name: 'هالة' }],
    ['insert', 'treatments', crown, treatment],
    ['insert', 'treatments', bridge, treatment],
    ['insert', 'treatments', inEuros, { ...treatment, currency: 'EUR' }],
  ] as Write[];
  expect(await send(draft(setUp))).toEqual([]);
  server.services.store.transaction(() => {
    // One rate a day from the start of 2022 up to 8 February 2026. The dates of payment used below
    // thus have well over a thousand older rates to choose from.
    for (let day = 0; day < 1500; day++) {
      const timestamp = new Date(Date.parse('2022-01-01') + day * DAY_MS).toISOString();
      const rate = { one_of_currency: 'USD', equals_x_of_currency: 'EUR', buy_rate: 0.9, sell_rate: 0.9 } as const;
      rows.write('currency_rates', { ...rate, id: randomUUID(), organization_id: organizationId, timestamp });
    }
  });

  const makeIds = () => Array.from({ length: 3000 }, () => randomUUID());
  const group = (id: string | undefined, kind: string) => ['insert', 'payment_groups', id, { ...own, kind }] as Write;
  const row = { ...own, amount: 5, currency: 'USD', paid_at: at };
  const paid = { ...row, kind: 'paid_by_patient_to_organization', patient_profile_id: patient };
  const add = (ids: string[], values: object) =>
    ids.map((id): Write => ['insert', 'transactions', id, { ...paid, ...values }]);
  // Four amounts for each id, 12,000 for 3000 ids, sorted by currency. The amounts of one payment
  // therefore lie 3000 writes apart. Each call makes new row ids.
  const amountsOf = (ids: string[]) =>
    ['GBP', 'AED', 'SAR', 'EGP'].flatMap((currency) =>
      ids.map((id): Write => {
        const values = { transaction_id: id, currency, amount: 3, ...times };
        return ['insert', 'transaction_other_currency_amounts', randomUUID(), values];
      }),
    );
  const legOf = (id: string, index: number, ids: string[]): Write => {
    const kind = index % 2 ? 'transferred_into_wallet' : 'transferred_out_of_wallet';
    // Pairs the legs: 0 and 1 share ids[0], 2 and 3 share ids[2], so 3000 legs make 1500
    // transfers. The even one takes money out and the odd one puts it in.
    const of = { payment_group_id: transfers, transfer_group_id: ids[index - (index % 2)] };
    return ['insert', 'transactions', id, { ...row, ...of, kind }];
  };

  const [moved, promised, legs] = [makeIds(), makeIds(), makeIds()];
  expect(await send(draft(add(moved, { treatment_id: crown })))).toEqual([]);
  const promises = [...add(promised, { treatment_id: randomUUID(), paid_at: null }), ...amountsOf(promised)];
  // All 3000 promises name one treatment that was never stored, so they are refused together with
  // their 12,000 amounts. The update further down that marks them as paid needs this refusal to
  // have happened.
  expect(await send(draft(promises))).toHaveLength(promises.length);

  const toBridge = { treatment_id: bridge, amount: 4, paid_at: '2026-02-01T09:00:00.000Z' };
  const payments: Record<string, Write[]> = {
    'moved to another treatment, after a colleague has corrected them': [
      ...moved.map((id): Write => ['update', 'transactions', id, toBridge, { amount: 4, currency: 'USD' }]),
      ...amountsOf(moved).map(([, table, id]): Write => ['delete', table, id]),
    ],
    'promised for a deleted treatment': promised.map((id) => ['update', 'transactions', id, { paid_at: at }]),
    'in another currency than the treatment': [
      group(randomUUID(), 'patient_payment'),
      ...add(makeIds(), { treatment_id: inEuros }),
    ],
    'between wallets': [group(transfers, 'wallet_transfer'), ...legs.map(legOf), ...amountsOf(legs)],
  };
  for (const [name, writes] of Object.entries(payments)) {
    // The processor's time, since on a busy computer everything takes longer.
    const before = process.cpuUsage();
    expect(await send(draft(writes)), name).toEqual([]);
    // Given the earlier reading, cpuUsage returns the difference in microseconds. Divided by 1000
    // it is compared with 6000 milliseconds.
    const { user, system } = process.cpuUsage(before);
    expect((user + system) / 1000, name).toBeLessThan(6000);
  }
});

it('takes nothing of an import in which one row does not pass', async () => {
  const writes = importOf(1000, 'مرفوض');
  // The one bad row comes last, behind 2001 good ones. Had the good ones been applied on the way,
  // they would be found below.
  writes.push([
    'insert',
    'patient_profiles',
    randomUUID(),
    { organization_id: other.organizationId, first_name: 'ليان' },
  ]);
  const transaction = draft(writes);
  const refused = await send(transaction);
  expect([refused.length, new Set(refused.map(({ message }) => message)).size]).toEqual([writes.length, 1]);
  expect(countOf('مرفوض')).toEqual([0, 0]);
  // Sent again, the transaction gets the same answer, message for message.
  expect(await send(transaction)).toEqual(refused);
});

it('takes nothing of a refused import that was cut off while its refusal was noted', async () => {
  const strange = { organization_id: other.organizationId, first_name: 'ليان' };
  const transaction = draft([['insert', 'patient_profiles', randomUUID(), strange], ...importOf(1000, 'نصف')]);
  const countRefused = () =>
    Number(server.services.store.sqlite.prepare('select count(*) from refused_uploads').pluck().get());
  const before = countRefused();
  const abort = new AbortController();
  const cutOff = send(transaction, abort.signal);
  // Refusals are noted in several steps. The first growth of the table shows that noting has
  // begun, and the abort then leaves it unfinished.
  while (countRefused() === before) await new Promise((resolve) => setImmediate(resolve));
  abort.abort();
  await expect(cutOff).rejects.toThrow('aborted');
  const noted = countRefused() - before;
  expect([noted > 1, noted < 2000]).toEqual([true, true]);
  // The foreign row and the 2001 of the import are all answered for, although only some had been
  // noted before the cut. The good rows must not slip in on this second try.
  expect(await send(transaction)).toHaveLength(2002);
  expect(countOf('نصف')).toEqual([0, 0]);
});

it('deletes a row to which many others refer only after these were changed', async () => {
  const money = {
    organization_id: organizationId,
    kind: 'added_to_organization_capital',
    amount: 5,
    currency: 'USD',
    paid_at: at,
    ...times,
  };
  const ids = Array.from({ length: 600 }, () => randomUUID());
  const own = { organization_id: organizationId, name: 'الصندوق', currency: 'USD', ...times };
  const wallet = randomUUID();
  const add = [
    ['insert', 'wallets', wallet, own],
    ...ids.map((id) => ['insert', 'transactions', id, { ...money, wallet_id: wallet }]),
  ] as Write[];
  expect(await send(draft(add))).toEqual([]);
  expect(rows.find('transactions', { wallet_id: wallet })).toHaveLength(600);
  // The updates have to take effect before the deletion, since until then 600 rows still point to
  // the wallet.
  const remove = [
    ...ids.map((id) => ['update', 'transactions', id, { wallet_id: null }]),
    ['delete', 'wallets', wallet],
  ] as Write[];
  expect(await send(draft(remove))).toEqual([]);
  expect([rows.read('wallets', wallet), rows.find('transactions', { wallet_id: wallet })]).toEqual([undefined, []]);
});
