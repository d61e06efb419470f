/*
 * Plays through what happens to money when devices send changes that no longer fit what the server
 * holds, or that their user may not make. Before each test Rana, the owner, stores two patients, a
 * treatment for one of them and a payment of 50 dollars for it. The tests then send writes as
 * Rana, as the doctor Sami or as the assistant Huda, and compare both the refusals and the stored
 * rows. An empty answer means that everything was accepted. One exchange rate, 0.8 euros for a
 * dollar, underlies all amounts that the server converts.
 */
import { randomUUID } from 'node:crypto';
import { derivedId } from '@quorvelane/domain/derivedIds';
import { permissionOf } from '@quorvelane/domain/permissions';
import type { StoredRow, TableName } from '@quorvelane/domain/tables';
import { afterAll, beforeEach, describe, expect, it } from 'vitest';
import { makeDevice, type Write } from '../test/makeDevice.ts';
import { startTestServer } from '../test/startTestServer.ts';
import { applyChange } from './applyChange.ts';

const server = await startTestServer();
afterAll(() => server.stop());
const { rows } = server.services;
const { members, organizationId } = await server.makeClinic({ rana: ['owner'], sami: ['doctor'], huda: ['assistant'] });
const clinic = { organization_id: organizationId };
// Whoever takes money at the desk, but corrects none.
for (const right of ['non_own_transactions.read', 'non_own_transactions.add', 'non_own_transactions.delete']) {
  // Huda thus may read, add and delete money of others but has no right to update it. Several
  // tests below rely on exactly this gap.
  const row = { ...clinic, user_id: members.huda.userId, ...permissionOf(right), effect: 'allow' };
  applyChange(server.services, null, { table: 'permission_overrides', id: randomUUID(), row });
}

/**
 * Each call makes a new device. The tests use deviceOf('rana') as a second device of the same
 * person, beside the shared one named rana.
 */
const deviceOf = (name: keyof typeof members) => makeDevice(() => server.services, members[name].userId);
const rana = deviceOf('rana');
const sami = deviceOf('sami');
/**
 * Stores a row as Rana and fails at once if it is refused, so that a broken preparation is not
 * mistaken for the result of a test.
 */
const given = (table: TableName, values: Record<string, unknown>): string => {
  const id = randomUUID();
  expect(rana.send(['insert', table, id, values])).toEqual([]);
  return id;
};
/**
 * The cast hides that a row may be missing. Tests that expect a deleted row compare with undefined
 * or read with a question mark.
 */
const read = <T extends TableName>(table: T, id: string) => rows.read(table, id) as StoredRow<T>;

const now = '2026-03-01T09:00:00.000Z';
/**
 * 50 dollars are 40 euros at this rate. It names no clinic and so holds for all, and its moment
 * equals the paid_at of the payments below, which is just early enough, since a rate counts from
 * its own timestamp on.
 */
const rate = { one_of_currency: 'USD', equals_x_of_currency: 'EUR', buy_rate: 0.8, sell_rate: 0.8, timestamp: now };
applyChange(server.services, null, { table: 'currency_rates', id: randomUUID(), row: rate as never });
const money = { ...clinic, amount: 50, currency: 'USD', paid_at: now };
const paid = { ...money, kind: 'paid_by_patient_to_organization' };
const applied = { ...money, kind: 'patient_credit_applied_to_treatment' };
const deposit = { ...money, kind: 'paid_by_patient_as_credit' };
/**
 * Every treatment made here is Sami's own, which is what lets him take money for it. Treatments of
 * others are written out where they are needed.
 */
const treatmentOf = (patient: string) =>
  given('treatments', {
    patient_profile_id: patient,
    assigned_organization_member_id: members.sami.memberId,
    amount: 100,
    currency: 'USD',
  });

/**
 * These are objects with a single column, not bare ids, so that they can be spread into a row or
 * used as a condition.
 */
let layan: { patient_profile_id: string };
let karim: { patient_profile_id: string };
let crown: { treatment_id: string };
let payment: string;
beforeEach(() => {
  layan = { patient_profile_id: given('patient_profiles', { ...clinic, first_name: 'ليان' }) };
  karim = { patient_profile_id: given('patient_profiles', { ...clinic, first_name: 'كريم' }) };
  crown = { treatment_id: treatmentOf(layan.patient_profile_id) };
  payment = given('transactions', { ...paid, ...layan, ...crown });
});

const payout = { ...money, kind: 'paid_by_organization_to_organization_member' };
const toSami = { ...payout, payee_organization_association_id: members.sami.memberId };
const toLab = { ...money, kind: 'paid_by_organization_as_expense' };
/**
 * Each call stores a new piece of work. Two calls for the same treatment therefore give two
 * different pieces.
 */
const labWorkFor = (treatment: { treatment_id: string }) => ({
  lab_work_item_id: given('lab_work_items', { ...treatment, name: 'تاج', amount: 50, currency: 'USD' }),
});

const groupOf = (kind: string) => given('payment_groups', { ...clinic, kind });

describe('no device writes', () => {
  // The attempts are functions because the table is built before beforeEach has run. The patients,
  // the treatment and the payment do not exist until a test calls them.
  it.each<[string, () => Write[]]>([
    [
      'an amount below 0',
      () => [['insert', 'transactions', randomUUID(), { ...paid, ...layan, ...crown, amount: -1 }]],
    ],
    [
      'an amount below 0 beside a payment',
      () => [
        [
          'insert',
          'transaction_other_currency_amounts',
          randomUUID(),
          { transaction_id: payment, currency: 'EUR', amount: -1 },
        ],
      ],
    ],
    [
      'a payment of one patient for another’s treatment',
      () => [['insert', 'transactions', randomUUID(), { ...paid, ...karim, ...crown }]],
    ],
    [
      'a payment that moves to another patient’s treatment',
      () => [['update', 'transactions', payment, { treatment_id: treatmentOf(karim.patient_profile_id) }]],
    ],
    ['a payment that changes its patient', () => [['update', 'transactions', payment, karim]]],
    [
      'a payment that changes its patient with its treatment',
      () => [['update', 'transactions', payment, { ...karim, treatment_id: treatmentOf(karim.patient_profile_id) }]],
    ],
    ['a paid treatment that changes its patient', () => [['update', 'treatments', crown.treatment_id, karim]]],
    [
      'a payment that becomes a payout',
      () => [['update', 'transactions', payment, { kind: 'paid_by_organization_to_organization_member' }]],
    ],
    [
      'a payment that joins another one',
      () => [['update', 'transactions', payment, { payment_group_id: groupOf('patient_payment') }]],
    ],
    [
      'a payment that becomes part of a transfer',
      () => [['update', 'transactions', payment, { transfer_group_id: randomUUID() }]],
    ],
    [
      'an expense among payouts',
      () => [
        [
          'insert',
          'transactions',
          randomUUID(),
          { ...money, kind: 'paid_by_organization_as_expense', payment_group_id: groupOf('member_payout') },
        ],
      ],
    ],
    [
      'money in another patient’s payment',
      () => {
        const payment_group_id = groupOf('patient_payment');
        // Karim's deposit makes the group his. Layan's money is then tried in the same group.
        given('transactions', { ...deposit, ...karim, payment_group_id });
        return [['insert', 'transactions', randomUUID(), { ...deposit, ...layan, payment_group_id }]];
      },
    ],
    [
      'a lab’s money for work that another treatment needed',
      () => {
        const bridge = { treatment_id: treatmentOf(layan.patient_profile_id) };
        // The row names the crown while the work belongs to the bridge. Both are Layan's, so the
        // patient alone would not give the mismatch away.
        return [['insert', 'transactions', randomUUID(), { ...toLab, ...crown, ...labWorkFor(bridge) }]];
      },
    ],
    [
      'a lab’s money that becomes another piece’s',
      () => [
        [
          'update',
          'transactions',
          given('transactions', { ...toLab, ...crown, ...labWorkFor(crown) }),
          labWorkFor(crown),
        ],
      ],
    ],
    ['a payout to nobody', () => [['insert', 'transactions', randomUUID(), { ...payout, ...crown }]]],
    [
      'a payout that somebody else got',
      () => [
        [
          'update',
          'transactions',
          given('transactions', { ...toSami, ...crown }),
          { payee_organization_association_id: members.rana.memberId },
        ],
      ],
    ],
    [
      'a payment that becomes one of another kind',
      () => [['update', 'payment_groups', groupOf('patient_payment'), { kind: 'member_payout' }]],
    ],
  ])('%s', (_, attempt) => {
    // The attempt is made up before the payment is read, since some attempts store rows of their
    // own on the way.
    const writes = attempt();
    const before = read('transactions', payment);
    // Any refusal will do here, whatever its code. What counts is that the payment is the same
    // afterwards.
    expect(rana.send(...writes)).not.toEqual([]);
    expect(read('transactions', payment)).toEqual(before);
  });
});

it('lets a doctor take money for an own treatment, but none out of credit that is not shown to them', () => {
  const credit = randomUUID();
  const inEuros = { ...applied, ...layan, ...crown, preferred_display_currency: 'EUR' };
  const used = given('transactions', inEuros);
  const euros = given('transaction_other_currency_amounts', { transaction_id: used, currency: 'EUR', amount: 45 });
  // The first two share an id, which works because neither is ever stored. The last one tries to
  // change the credit through the euros beside it instead of through the row itself.
  const attempts: Write[] = [
    ['insert', 'transactions', credit, { ...applied, ...layan, ...crown }],
    ['insert', 'transactions', credit, { ...deposit, ...layan, ...crown }],
    ['update', 'transactions', used, { amount: 60 }],
    ['update', 'transaction_other_currency_amounts', euros, { amount: 1 }],
  ];
  for (const attempt of attempts) expect(sami.send(attempt)).toMatchObject([{ code: 'forbidden' }]);
  expect(sami.send(['insert', 'transactions', randomUUID(), { ...paid, ...layan, ...crown }])).toEqual([]);
  // The same row that refused him a new amount accepts a note, so it is the change that decides
  // and not only the row.
  expect(sami.send(['update', 'transactions', used, { notes: 'من الرصيد' }])).toEqual([]);
});

it('takes what a lab gets for work on several patients, from whoever may take money for all of them', () => {
  // No member is assigned to this treatment, so it is not Sami's, unlike the crown.
  const karims = given('treatments', { ...karim, amount: 100, currency: 'USD' });
  const works = [
    { ...layan, ...crown, ...labWorkFor(crown) },
    { ...karim, treatment_id: karims, ...labWorkFor({ treatment_id: karims }) },
  ];
  // Makes one group and two writes for each work, the payment and the euros handed over. Two works
  // give 1 + 2 × 2 = 5 writes.
  const pay = (paidWorks: object[]): Write[] => {
    const payment_group_id = randomUUID();
    const rowsOf = (work: object): Write[] => {
      const id = randomUUID();
      const row = { ...toLab, ...work, payment_group_id, preferred_display_currency: 'EUR' };
      const handedOver = { transaction_id: id, currency: 'EUR', amount: 45 };
      return [
        ['insert', 'transactions', id, row],
        ['insert', 'transaction_other_currency_amounts', randomUUID(), handedOver],
      ];
    };
    const group: Write = ['insert', 'payment_groups', payment_group_id, { ...clinic, kind: 'lab_payment' }];
    return [group, ...paidWorks.flatMap(rowsOf)];
  };
  expect(rana.send(...pay(works))).toEqual([]);
  expect(deviceOf('huda').send(...pay(works))).toEqual([]);
  expect(sami.send(...pay(works.slice(0, 1)))).toEqual([]);
  // One treatment that is not his makes all five writes fail, also those for the crown, which he
  // was allowed to pay for alone.
  expect(sami.send(...pay(works))).toMatchObject(Array(5).fill({ code: 'forbidden' }));
  // Nor by leaving out whose work it is.
  const hidden = { ...toLab, lab_work_item_id: works[1]?.lab_work_item_id };
  // The row names neither patient nor treatment, only the piece of work. The server has to find
  // out through the piece that it was made for a treatment that is not Sami's.
  expect(sami.send(['insert', 'transactions', randomUUID(), hidden])).toMatchObject([{ code: 'forbidden' }]);
  const rowsOfPayment = rows.find('transactions', { treatment_id: karims });
  // One row from Rana and one from Huda. A third would mean that something of Sami's refused
  // attempts was stored.
  expect(rowsOfPayment).toMatchObject([works[1], works[1]]);
});

it('lets no doctor pay himself, nor change or take back what the clinic paid him', () => {
  const payment_group_id = groupOf('member_payout');
  const inEuros = { ...toSami, ...crown, payment_group_id, preferred_display_currency: 'EUR' };
  const stored = given('transactions', inEuros);
  const euros = given('transaction_other_currency_amounts', { transaction_id: stored, currency: 'EUR', amount: 45 });
  // Goes through every way to reach the payout: a new one, a new group, the row, the euros beside
  // it and the group's note. Even a harmless note is refused.
  const attempts: Write[] = [
    ['insert', 'transactions', randomUUID(), { ...toSami, ...crown }],
    ['insert', 'payment_groups', randomUUID(), { ...clinic, kind: 'member_payout' }],
    ['update', 'transactions', stored, { amount: 1 }],
    ['update', 'transactions', stored, { notes: 'سلفة' }],
    ['update', 'transaction_other_currency_amounts', euros, { amount: 1 }],
    ['update', 'payment_groups', payment_group_id, { notes: 'سلفة' }],
    ['delete', 'transactions', stored],
    ['delete', 'transaction_other_currency_amounts', euros],
  ];
  for (const attempt of attempts) expect(sami.send(attempt), attempt.join()).toMatchObject([{ code: 'forbidden' }]);
  // Deleting the treatment in the same upload is no way round this. The treatment then stays as
  // well.
  const withTreatment = sami.send(['delete', 'transactions', stored], ['delete', 'treatments', crown.treatment_id]);
  expect(withTreatment).toMatchObject([{ code: 'forbidden' }, { code: 'forbidden' }]);
  expect(read('transactions', stored)).toMatchObject(inEuros);
  expect(rana.send(['update', 'transactions', stored, { amount: 40 }])).toEqual([]);
});

it('puts money into a wallet of its own currency, or into the default one', () => {
  const inDollars = given('wallets', { ...clinic, name: 'الدولار', currency: 'USD' });
  const inEuros = given('wallets', { ...clinic, name: 'اليورو', currency: 'EUR' });
  const row = { ...paid, ...layan, ...crown };
  // Stores a payment for the crown with the given values and returns the wallet in which the
  // server put it.
  const walletOf = (values: object) => read('transactions', given('transactions', { ...row, ...values })).wallet_id;
  expect(walletOf({ wallet_id: inDollars })).toBe(inDollars);
  // The payment is in dollars and the wallet in euros. The payment is taken all the same, but its
  // wallet becomes null, which stands for the default one.
  expect(walletOf({ wallet_id: inEuros })).toBeNull();
  // The amount is still in dollars, but the patient handed over euros. The wallet has to match
  // what was handed over, which preferred_display_currency names.
  expect(walletOf({ wallet_id: inEuros, preferred_display_currency: 'EUR' })).toBe(inEuros);
  // An update follows the same rule as an insert: it is accepted, and the wallet that does not fit
  // is dropped.
  expect(rana.send(['update', 'transactions', payment, { wallet_id: inEuros }])).toEqual([]);
  expect(read('transactions', payment).wallet_id).toBeNull();
});

it('keeps money that was paid for a treatment deleted meanwhile as the patient’s credit', () => {
  const bridge = { treatment_id: treatmentOf(layan.patient_profile_id) };
  // The payment goes first, so that no money is left on the treatment when it is deleted.
  rana.send(['delete', 'transactions', payment], ['delete', 'treatments', crown.treatment_id]);
  const payment_group_id = randomUUID();
  const [late, other] = [randomUUID(), randomUUID()];
  // One payment of the patient covers both treatments, of which only the crown is gone. Each row
  // has to be judged by itself.
  const received = { preferred_display_currency: 'EUR', payment_group_id };
  const taken = deviceOf('huda').send(
    ['insert', 'payment_groups', payment_group_id, { ...clinic, kind: 'patient_payment' }],
    ['insert', 'transactions', late, { ...paid, ...layan, ...crown, ...received }],
    [
      'insert',
      'transaction_other_currency_amounts',
      randomUUID(),
      { transaction_id: late, currency: 'EUR', amount: 45 },
    ],
    ['insert', 'transactions', other, { ...paid, ...layan, ...bridge, ...received }],
  );
  expect(taken).toEqual([]);
  // The kind changes from a payment to a deposit and the treatment is emptied. Amount, patient and
  // the 45 euros stay as they were sent.
  expect(read('transactions', late)).toMatchObject({ ...deposit, ...layan, treatment_id: null });
  expect(rows.find('transaction_other_currency_amounts', { transaction_id: late })).toMatchObject([{ amount: 45 }]);
  expect(read('transactions', other)).toMatchObject({ ...paid, ...bridge });
  // Nobody gives credit without the right to, but hears why.
  const refused = sami.send(['insert', 'transactions', randomUUID(), { ...paid, ...layan, ...crown }]);
  // The treatment was Sami's, so he could have taken money for it. Turning it into credit is
  // beyond his rights, and the code says that the row does not fit instead of calling it
  // forbidden.
  expect(refused).toMatchObject([{ code: 'does_not_fit', message: expect.stringContaining('في هذه الأثناء') }]);
});

it('makes no credit of what a patient has only promised for a treatment deleted meanwhile', () => {
  rana.send(['delete', 'transactions', payment], ['delete', 'treatments', crown.treatment_id]);
  const promise = randomUUID();
  // Without paid_at no money has changed hands, so there is nothing that could become credit.
  const row = { ...paid, ...layan, ...crown, paid_at: null, due_at: now, preferred_display_currency: 'EUR' };
  const euros = { transaction_id: promise, currency: 'EUR', amount: 45 };
  const promised = rana.send(
    ['insert', 'transactions', promise, row],
    ['insert', 'transaction_other_currency_amounts', randomUUID(), euros],
  );
  // The second refusal may be of any kind, as the euros merely fall with the promise that they
  // belong to.
  expect(promised).toMatchObject([{ code: 'does_not_fit' }, {}]);
  expect(read('transactions', promise)).toBeUndefined();

  // Paid before that device had a network again.
  expect(rana.send(['update', 'transactions', promise, { notes: 'الدفعة الأولى' }])).toHaveLength(1);
  // The same update from another device of hers is refused, because the refused promise was not
  // sent from there. One refusal in each case means that the row is still missing.
  expect(deviceOf('rana').send(['update', 'transactions', promise, { paid_at: now }])).toHaveLength(1);
  expect(rana.send(['update', 'transactions', promise, { paid_at: now }])).toEqual([]);
  // Once paid, the promise is put together from what was refused before: the row, the note sent
  // later and the euros. As its treatment is gone, it is stored as a deposit.
  expect(read('transactions', promise)).toMatchObject({ ...deposit, ...layan, notes: 'الدفعة الأولى' });
  expect(rows.find('transaction_other_currency_amounts', { transaction_id: promise })).toMatchObject([euros]);
});

it('keeps what a lab and a doctor got for a treatment deleted meanwhile', () => {
  // Both pieces of work have to be stored while their treatments still exist. The crown is deleted
  // only after that.
  const work = labWorkFor(crown);
  const bridge = { treatment_id: treatmentOf(layan.patient_profile_id) };
  const bridgeWork = labWorkFor(bridge);
  rana.send(['delete', 'transactions', payment], ['delete', 'treatments', crown.treatment_id]);
  const lab_payment = groupOf('lab_payment');
  const [lost, other, paidOut] = [randomUUID(), randomUUID(), randomUUID()];
  const taken = rana.send(
    ['insert', 'transactions', lost, { ...toLab, ...layan, ...crown, ...work, payment_group_id: lab_payment }],
    ['insert', 'transactions', other, { ...toLab, ...layan, ...bridge, ...bridgeWork, payment_group_id: lab_payment }],
    ['insert', 'transactions', paidOut, { ...toSami, ...crown }],
  );
  expect(taken).toEqual([]);
  // The expense stays, but it loses the treatment and the piece of work that it was for. The other
  // row of the same lab payment keeps both.
  expect(read('transactions', lost)).toMatchObject({ ...toLab, treatment_id: null, lab_work_item_id: null });
  expect(read('transactions', other)).toMatchObject({ ...toLab, ...bridge, ...bridgeWork });
  // The payout keeps its payee and loses only the treatment.
  expect(read('transactions', paidOut)).toMatchObject({ ...toSami, treatment_id: null });
});

it('counts a late payment in the currency in which its treatment was priced anew meanwhile', () => {
  const bridge = { treatment_id: treatmentOf(layan.patient_profile_id) };
  // The treatment was priced at 100 dollars until now. The payment that follows still comes in
  // dollars, as from a device that has not heard of the change.
  expect(rana.send(['update', 'treatments', bridge.treatment_id, { amount: 90, currency: 'EUR' }])).toEqual([]);
  const late = given('transactions', { ...paid, ...layan, ...bridge });
  // 50 dollars × 0.8 = 40 euros, the currency of the treatment. The 50 dollars that were received
  // are kept in a row beside it.
  expect(read('transactions', late)).toMatchObject({ amount: 40, currency: 'EUR', preferred_display_currency: 'USD' });
  const received = { transaction_id: late, currency: 'USD' };
  expect(rows.find('transaction_other_currency_amounts', received)).toMatchObject([{ amount: 50 }]);

  // What was received in euros for a treatment in dollars simply is in euros now.
  const inEuros = randomUUID();
  const entered = { transaction_id: inEuros, currency: 'EUR', amount: 45 };
  rana.send(
    ['insert', 'transactions', inEuros, { ...paid, ...layan, ...bridge, preferred_display_currency: 'EUR' }],
    ['insert', 'transaction_other_currency_amounts', randomUUID(), entered],
  );
  // The 45 euros that were handed over are taken as they are. Converting the 50 dollars would give
  // 40 and lose 5 euros. Nothing differs from the treatment's currency any more, so the display
  // currency is empty.
  expect(read('transactions', inEuros)).toMatchObject({
    amount: 45,
    currency: 'EUR',
    preferred_display_currency: null,
  });
});

it('keeps a corrected amount in its drawer when a colleague has moved the payment to a treatment in another currency', () => {
  const table = 'transaction_other_currency_amounts';
  const wallet_id = given('wallets', { ...clinic, name: 'الدولار', currency: 'USD' });
  const bridge = { treatment_id: treatmentOf(layan.patient_profile_id) };
  expect(rana.send(['update', 'treatments', bridge.treatment_id, { amount: 90, currency: 'EUR' }])).toEqual([]);
  // The same money seen from either treatment: 40 euros with 50 dollars handed over for the
  // bridge, or simply 50 dollars for the crown.
  const inEuros = { amount: 40, currency: 'EUR', preferred_display_currency: 'USD' };
  const inDollars = { amount: 50, currency: 'USD', preferred_display_currency: null };

  const toDollars = given('transactions', { ...paid, ...layan, ...bridge, ...inEuros, wallet_id });
  const handedOver = given(table, { transaction_id: toDollars, currency: 'USD', amount: 50 });
  // The first device moves the payment to the crown. It is in dollars now, and the separate row of
  // dollars is no longer needed.
  rana.send(['update', 'transactions', toDollars, { ...crown, ...inDollars }], ['delete', table, handedOver]);
  // The second device still takes the payment for one in euros. It corrects 50 dollars to 40,
  // which it writes as 32 euros and a new row of 40 dollars, and deletes a row that is already
  // gone.
  const corrected = deviceOf('rana').send(
    ['update', 'transactions', toDollars, { amount: 32, currency: 'EUR' }],
    ['delete', table, handedOver],
    ['insert', table, randomUUID(), { transaction_id: toDollars, currency: 'USD', amount: 40 }],
  );
  expect(corrected).toEqual([]);
  // The 40 dollars count, not the 32 euros, because the payment belongs to a treatment in dollars
  // again. The new place and the wallet stay.
  expect(read('transactions', toDollars)).toMatchObject({ ...crown, ...inDollars, amount: 40, wallet_id });

  const toEuros = given('transactions', { ...paid, ...layan, ...crown, wallet_id });
  rana.send(
    ['update', 'transactions', toEuros, { ...bridge, ...inEuros }],
    ['insert', table, randomUUID(), { transaction_id: toEuros, currency: 'USD', amount: 50 }],
  );
  // The way back: the correction says 40 dollars while the payment is in euros by now. It becomes
  // 40 × 0.8 = 32 euros, and the dollars beside it go from 50 to 40.
  expect(deviceOf('rana').send(['update', 'transactions', toEuros, { amount: 40, currency: 'USD' }])).toEqual([]);
  expect(read('transactions', toEuros)).toMatchObject({ ...bridge, ...inEuros, amount: 32, wallet_id });
  expect(rows.find(table, { transaction_id: toEuros, currency: 'USD' })).toMatchObject([{ amount: 40 }]);
});

it('keeps a corrected amount also where the payment is moved only afterwards, by a colleague who did not know of that', () => {
  const table = 'transaction_other_currency_amounts';
  const wallet_id = given('wallets', { ...clinic, name: 'الدولار', currency: 'USD' });
  const bridge = { treatment_id: treatmentOf(layan.patient_profile_id) };
  expect(rana.send(['update', 'treatments', bridge.treatment_id, { amount: 90, currency: 'EUR' }])).toEqual([]);
  const inEuros = { amount: 40, currency: 'EUR', preferred_display_currency: 'USD' };
  const inDollars = { amount: 50, currency: 'USD', preferred_display_currency: null };
  const dollarsOf = (id: string) => rows.find(table, { transaction_id: id, currency: 'USD' });

  const toEuros = given('transactions', { ...paid, ...layan, ...crown, wallet_id });
  rana.send(['update', 'transactions', toEuros, { amount: 40, currency: 'USD' }]);
  // The last element of the update holds the values that this device had before its change. It
  // names 50 dollars where 40 are stored, so the server can tell that the amount was corrected
  // unknown to this device.
  const movedToEuros = deviceOf('rana').send(
    ['update', 'transactions', toEuros, { ...bridge, ...inEuros }, { amount: 50, currency: 'USD' }],
    ['insert', table, randomUUID(), { transaction_id: toEuros, currency: 'USD', amount: 50 }],
  );
  expect(movedToEuros).toEqual([]);
  // The move is followed and the sent amounts are not: 40 and 50 become 32 and 40, in line with
  // the correction.
  expect(read('transactions', toEuros)).toMatchObject({ ...bridge, ...inEuros, amount: 32, wallet_id });
  expect(dollarsOf(toEuros)).toMatchObject([{ amount: 40 }]);

  const toDollars = given('transactions', { ...paid, ...layan, ...bridge, ...inEuros, wallet_id });
  const handedOver = given(table, { transaction_id: toDollars, currency: 'USD', amount: 50 });
  // The correction replaces the row of 50 dollars by another one with a new id. The device that
  // moves the payment next knows only the old id.
  rana.send(
    ['update', 'transactions', toDollars, { amount: 32, currency: 'EUR' }],
    ['delete', table, handedOver],
    ['insert', table, randomUUID(), { transaction_id: toDollars, currency: 'USD', amount: 40 }],
  );
  const movedToDollars = deviceOf('rana').send(
    ['update', 'transactions', toDollars, { ...crown, ...inDollars }, { amount: 40, currency: 'EUR' }],
    ['delete', table, handedOver, { amount: 50, currency: 'USD' }],
  );
  expect(movedToDollars).toEqual([]);
  expect(read('transactions', toDollars)).toMatchObject({ ...crown, ...inDollars, amount: 40, wallet_id });
  // That device asked to delete the old row only, yet the newer one with 40 dollars has to go too.
  // The payment itself now says 40 dollars, and a second row would state them twice.
  expect(dollarsOf(toDollars)).toEqual([]);

  // Whoever moves it and corrects the amount as well is the last to do so.
  const both = given('transactions', { ...paid, ...layan, ...crown, wallet_id });
  rana.send(['update', 'transactions', both, { amount: 40, currency: 'USD' }]);
  // A mere move of 50 dollars would come as 40 euros. The 24 sent here is an amount of its own,
  // matching 30 dollars × 0.8, so it wins over the earlier correction to 40 dollars.
  deviceOf('rana').send(
    ['update', 'transactions', both, { ...bridge, ...inEuros, amount: 24 }, { amount: 50, currency: 'USD' }],
    ['insert', table, randomUUID(), { transaction_id: both, currency: 'USD', amount: 30 }],
  );
  expect(read('transactions', both)).toMatchObject({ ...bridge, ...inEuros, amount: 24 });
  expect(dollarsOf(both)).toMatchObject([{ amount: 30 }]);
});

describe('credit that two devices make of the same payment', () => {
  /** What a device sends that takes so much of the payment of 50, received as 45 euros. */
  const convert = (credit: string, taken: number): Write[] => {
    // Both devices pass the same id for the credit but make a group of their own here, so the
    // server can recognise the credit only by its row.
    const payment_group_id = randomUUID();
    // The euros are shared out in proportion: 20 of 50 dollars give 18 euros, 30 give 27 and all
    // 50 give 45.
    const received = { currency: 'EUR', amount: (taken * 45) / 50 };
    return [
      ['insert', 'payment_groups', payment_group_id, { ...clinic, kind: 'credit_conversion' }],
      [
        'insert',
        'transactions',
        credit,
        { ...deposit, ...layan, amount: taken, payment_group_id, preferred_display_currency: 'EUR' },
      ],
      ['insert', 'transaction_other_currency_amounts', randomUUID(), { transaction_id: credit, ...received }],
      taken === 50 ? ['delete', 'transactions', payment] : ['update', 'transactions', payment, { amount: 50 - taken }],
    ];
  };
  const stateOf = (credit: string) => ({
    left: read('transactions', payment)?.amount,
    credit: read('transactions', credit)?.amount,
    euros: rows.find('transaction_other_currency_amounts', { transaction_id: credit }).map(({ amount }) => amount),
  });

  // The second conversion of 20 and 30 ends at 30 and not at 50, because both mean the same
  // credit. What is left follows from that, 50 - 30 = 20.
  it.each<[string, number, number, object]>([
    ['is there once', 20, 20, { left: 30, credit: 20, euros: [18] }],
    ['holds all that either took', 20, 30, { left: 20, credit: 30, euros: [27] }],
    ['holds what both took in the end', 20, 50, { left: undefined, credit: 50, euros: [45] }],
  ])('%s', (_, first, second, expected) => {
    const credit = randomUUID();
    expect(rana.send(...convert(credit, first))).toEqual([]);
    expect(deviceOf('rana').send(...convert(credit, second))).toEqual([]);
    expect(stateOf(credit)).toEqual(expected);
  });

  it('stays as it was corrected or deleted before the second one arrived', () => {
    const credit = randomUUID();
    rana.send(...convert(credit, 20));
    rana.send(['update', 'transactions', credit, { amount: 15, notes: 'أُعيد الباقي نقدًا' }]);
    // Sent once more, the conversion is accepted but changes nothing. Otherwise the 5 dollars
    // given back in cash would turn up in the credit again.
    expect(deviceOf('rana').send(...convert(credit, 20))).toEqual([]);
    expect(read('transactions', credit)).toMatchObject({ amount: 15, notes: 'أُعيد الباقي نقدًا' });
    rana.send(['delete', 'transactions', credit]);
    expect(deviceOf('rana').send(...convert(credit, 20))).toEqual([]);
    // The deleted credit is not revived either, and the payment keeps the 30 that the first
    // conversion left.
    expect(stateOf(credit)).toEqual({ left: 30, credit: undefined, euros: [] });
  });

  it('is refused where the payment was changed meanwhile', () => {
    const credit = randomUUID();
    const first = convert(credit, 20);
    expect(rana.send(...first)).toEqual([]);
    // This credit has an id of its own, so it is a further one and not a repetition. It asks for
    // 40 where the payment has only 30 left, and all four writes fall.
    expect(rana.send(...convert(randomUUID(), 40))).toMatchObject([{ code: 'does_not_fit' }, {}, {}, {}]);
    rana.send(['update', 'transactions', payment, { amount: 25 }]);
    // The credit is the known one, but the payment is at 25 and no longer at the 30 that this
    // conversion would leave.
    expect(deviceOf('rana').send(...convert(credit, 20))).not.toEqual([]);
    // Not a cent more than the payment has.
    expect(deviceOf('rana').send(...convert(randomUUID(), 25.01))).not.toEqual([]);
    rana.send(['delete', 'transactions', payment]);
    // There is no payment any more from which 50 could be taken, although the write that deletes
    // it would change nothing.
    expect(deviceOf('rana').send(...convert(randomUUID(), 50))).not.toEqual([]);
    const payment_group_id = randomUUID();
    // Even a single cent cannot be made out of a payment that is gone. Deleting what does not
    // exist must not count as a source of credit.
    const ofNothing: Write[] = [
      ['insert', 'payment_groups', payment_group_id, { ...clinic, kind: 'credit_conversion' }],
      ['insert', 'transactions', randomUUID(), { ...deposit, ...layan, amount: 0.01, payment_group_id }],
      ['delete', 'transactions', payment],
    ];
    expect(deviceOf('rana').send(...ofNothing)).not.toEqual([]);
    // After all refusals the first credit still stands at 20 with its 18 euros.
    expect(stateOf(credit)).toEqual({ left: undefined, credit: 20, euros: [18] });
  });

  it('needs no right to correct money', () => {
    const credit = randomUUID();
    rana.send(...convert(credit, 50));
    // Huda's upload meets a credit that exists already. It must not be treated as a correction of
    // that row, since she may add and delete but not update.
    expect(deviceOf('huda').send(...convert(credit, 50))).toEqual([]);
    expect(stateOf(credit)).toEqual({ left: undefined, credit: 50, euros: [45] });
  });
});

it('keeps what the first of two devices made of a patient’s credit, and asks the second for no right to correct money', () => {
  const bridge = { treatment_id: treatmentOf(layan.patient_profile_id) };
  given('transactions', { ...deposit, ...layan });
  // Both devices name the same group, unlike their rows, which get new ids in each call. The group
  // is thus what shows that they spend the same credit.
  const payment_group_id = derivedId(organizationId, randomUUID().replaceAll('-', ''));
  /** What a device sends that pays for the treatment out of the credit. */
  const spend = (treatment: { treatment_id: string }): Write[] => {
    const row = randomUUID();
    return [
      ['insert', 'payment_groups', payment_group_id, { ...clinic, kind: 'credit_settlement' }],
      ['insert', 'transactions', row, { ...applied, ...layan, ...treatment, payment_group_id }],
      [
        'insert',
        'transaction_other_currency_amounts',
        randomUUID(),
        { transaction_id: row, currency: 'EUR', amount: 40 },
      ],
    ];
  };
  const spent = () => rows.find('transactions', { payment_group_id }).map(({ treatment_id }) => treatment_id);
  expect(rana.send(...spend(crown))).toEqual([]);
  // The same treatment again is taken for a repetition: it is accepted, and the check below finds
  // one row and not two.
  expect(deviceOf('huda').send(...spend(crown))).toEqual([]);
  // Another treatment is no repetition. The deposit of 50 is already used up for the crown, so
  // nothing is left for the bridge.
  expect(deviceOf('huda').send(...spend(bridge))).toMatchObject([{ code: 'does_not_fit' }, {}, {}]);
  expect(spent()).toEqual([crown.treatment_id]);
  // Taken back, the credit is there again.
  rana.send(...rows.find('transactions', { payment_group_id }).map(({ id }): Write => ['delete', 'transactions', id]));
  // The group's id was used before, but its row is deleted and the 50 are free again. The upload
  // that was refused a moment ago now passes.
  expect(deviceOf('huda').send(...spend(bridge))).toEqual([]);
  expect(spent()).toEqual([bridge.treatment_id]);
});

it.each<[string, dollars: number[], euros: number, isPaid: boolean]>([
  ['dollars that are left', [10, 20], 0, true],
  ['more dollars than are left', [10, 20.01], 0, false],
  ['the euros that the patient has as well', [25], 20, true],
  ['more euros than there are, though dollars are left', [25], 20.01, false],
])('pays for another treatment than a colleague did at the same time, out of %s', (_what, amounts, euros, isPaid) => {
  const bridge = { treatment_id: treatmentOf(layan.patient_profile_id) };
  given('transactions', { ...deposit, ...layan });
  // The patient has credit in two currencies, 50 dollars and 20 euros. What is spent in one is not
  // taken from the other.
  given('transactions', { ...deposit, ...layan, amount: 20, currency: 'EUR' });
  const payment_group_id = derivedId(organizationId, randomUUID().replaceAll('-', ''));
  const payment: Write = ['insert', 'payment_groups', payment_group_id, { ...clinic, kind: 'credit_settlement' }];
  const spent = { ...applied, ...layan, payment_group_id };
  // Rana uses 20 dollars for the crown, so 30 are left. Hence 10 + 20 just passes and 10 + 20.01
  // does not.
  expect(rana.send(payment, ['insert', 'transactions', randomUUID(), { ...spent, ...crown, amount: 20 }])).toEqual([]);
  // With euros the row is in dollars but is paid out of the euros: 25 dollars × 0.8 = 20 euros,
  // all that there is. One cent more is refused although 30 dollars remain. Spreading false adds
  // nothing to the row.
  const inEuros = euros > 0 && { preferred_display_currency: 'EUR' };
  const writes = amounts.flatMap((amount): Write[] => {
    const transaction_id = randomUUID();
    const entered = { transaction_id, currency: 'EUR', amount: euros };
    return [
      ['insert', 'transactions', transaction_id, { ...spent, ...bridge, amount, ...inEuros }],
      ...(euros > 0 ? [['insert', 'transaction_other_currency_amounts', randomUUID(), entered] satisfies Write] : []),
    ];
  });
  // When refused, every write gets an answer, the group included, which is the one added to the
  // length.
  expect(deviceOf('huda').send(payment, ...writes)).toHaveLength(isPaid ? 0 : writes.length + 1);
  const paid = rows.find('transactions', bridge);
  expect(paid.map(({ amount }) => amount).sort()).toEqual(isPaid ? amounts : []);
  // Each can be corrected or deleted without the other.
  expect(rows.find('transactions', { payment_group_id })).toHaveLength(1);
  // Huda sent her rows for the group that Rana had used, but only Rana's row is in it. The rows
  // for the bridge were put into another group, whose kind is looked up here.
  expect(new Set(paid.map((row) => rows.read('payment_groups', row.payment_group_id ?? '')?.kind)).size).toBe(
    isPaid ? 1 : 0,
  );
});

it('lets nobody spend credit again that a colleague spent together with a newer deposit', () => {
  const bridge = { treatment_id: treatmentOf(layan.patient_profile_id) };
  given('transactions', { ...deposit, ...layan });
  const spend = (amount: number): Write[] => {
    // Here each call makes a different group, so the two uploads have nothing in common by which a
    // repetition could be seen. Only the credit that is left can stop the second.
    const payment_group_id = derivedId(organizationId, randomUUID().replaceAll('-', ''));
    return [
      ['insert', 'payment_groups', payment_group_id, { ...clinic, kind: 'credit_settlement' }],
      ['insert', 'transactions', randomUUID(), { ...applied, ...layan, ...bridge, payment_group_id, amount }],
    ];
  };
  given('transactions', { ...deposit, ...layan, amount: 10 });
  // Uses up both deposits, 50 + 10 = 60.
  expect(rana.send(...spend(60))).toEqual([]);
  // The second device knows of 50 dollars only and spends them under its own group. Nothing is
  // left, so the group and the row are both refused.
  expect(deviceOf('rana').send(...spend(50))).toHaveLength(2);
  expect(rows.find('transactions', bridge)).toHaveLength(1);
});
