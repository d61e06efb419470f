/*
 * Sends changes as an owner and as a doctor and reads the server's stored rows directly, to check
 * that the two sides of a wallet transfer change and disappear together. Most tests record a
 * complete transfer, send something that touches part of it, and compare the refusals that come
 * back and the state of all its rows. Server and clinic are shared, and new ids for each transfer
 * keep the tests apart.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, expect, it } from 'vitest';
import { makeDevice, type Write } from '../test/makeDevice.ts';
import { startTestServer } from '../test/startTestServer.ts';

const server = await startTestServer();
afterAll(() => server.stop());
const { rows } = server.services;
const { members, organizationId } = await server.makeClinic({ rana: ['owner'], sami: ['doctor'] });
const clinic = { organization_id: organizationId };
const rana = makeDevice(() => server.services, members.rana.userId);
const sami = makeDevice(() => server.services, members.sami.userId);

const OUT = 'transferred_out_of_wallet';
const IN = 'transferred_into_wallet';
const AT = '2026-03-01T09:00:00.000Z';

/** 100 dollars that became 90 euros, or stayed 100 dollars. */
const record = (currency: 'EUR' | 'USD' = 'EUR') => {
  const [id, out, into] = [randomUUID(), randomUUID(), randomUUID()];
  const arriving = currency === 'EUR' ? 90 : 100;
  // Payment and transfer share one id. The server looks up the payment by the transfer's id, so
  // with different ids deleting the payment wouldn't find the two sides.
  const leg = { ...clinic, transfer_group_id: id, payment_group_id: id, paid_at: AT, updated_at: AT };
  const writes: Write[] = [
    ['insert', 'payment_groups', id, { ...clinic, kind: 'wallet_transfer' }],
    ['insert', 'transactions', out, { ...leg, kind: OUT, amount: 100, currency: 'USD' }],
    ['insert', 'transactions', into, { ...leg, kind: IN, amount: arriving, currency }],
  ];
  // Each side notes the other's amount if the currencies differ: the 100 dollars note 90 euros,
  // and the 90 euros note 100 dollars. Within one currency there is nothing to note.
  if (currency === 'EUR') {
    const told = [
      { transaction_id: out, currency, amount: arriving },
      { transaction_id: into, currency: 'USD', amount: 100 },
    ];
    for (const row of told) writes.push(['insert', 'transaction_other_currency_amounts', randomUUID(), row]);
  }
  // All rows go in one send, because a side that arrives without the other is refused.
  expect(rana.send(...writes)).toEqual([]);
  return { id, out, into };
};
type Transfer = ReturnType<typeof record>;

/**
 * The outgoing side comes first in both lists, so `told` starts with the incoming amount, as noted
 * by the outgoing row.
 */
const stateOf = ({ id, out, into }: Transfer) => ({
  amounts: [out, into].map((leg) => rows.read('transactions', leg)?.amount),
  told: [out, into].flatMap((leg) =>
    rows.find('transaction_other_currency_amounts', { transaction_id: leg }).map(({ amount }) => amount),
  ),
  hasPayment: rows.read('payment_groups', id) !== undefined,
});
/**
 * The notes are gone as well, since they are removed with the transaction that they belong to.
 */
const GONE = { amounts: [undefined, undefined], told: [], hasPayment: false };

it('a transfer is what the last device made of it, in both wallets', () => {
  const transfer = record();
  const { out, into } = transfer;
  // Neither note is sent, so the server updates them itself: the outgoing side's to 180, the
  // incoming side's to 200.
  rana.send(
    ['update', 'transactions', out, { amount: 200, currency: 'USD' }],
    ['update', 'transactions', into, { amount: 180, currency: 'EUR' }],
  );
  const [told] = rows.find('transaction_other_currency_amounts', { transaction_id: out });
  // Knows of 100 dollars, and that 95 euros came of them.
  const second = rana.send(
    ['update', 'transactions', out, { amount: 100, currency: 'USD' }],
    ['update', 'transactions', into, { amount: 95, currency: 'EUR' }],
    ['update', 'transaction_other_currency_amounts', told?.id ?? '', { amount: 95 }],
  );
  expect(second).toEqual([]);
  // The second device sent the note of 95 but not the other one, which the server has brought from
  // 200 back to 100.
  expect(stateOf(transfer)).toEqual({ amounts: [100, 95], told: [95, 100], hasPayment: true });
});

it('a transfer is deleted whole, even by a device that had only half of it', () => {
  const [transfer, other] = [record(), record('USD')];
  // The outgoing row isn't mentioned. It goes because its payment was deleted, which takes
  // whatever is left of the transfer.
  expect(rana.send(['delete', 'transactions', transfer.into], ['delete', 'payment_groups', transfer.id])).toEqual([]);
  // Here neither side is mentioned: the payment's kind alone marks it as a transfer.
  expect(rana.send(['delete', 'payment_groups', other.id])).toEqual([]);
  expect([stateOf(transfer), stateOf(other)]).toEqual([GONE, GONE]);
  const edit = rana.send(
    ['update', 'transactions', transfer.out, { amount: 5, currency: 'USD' }],
    ['update', 'transactions', transfer.into, { amount: 4, currency: 'EUR' }],
  );
  // A late edit doesn't bring a deleted transfer back. Both changes are refused, and the text is
  // checked on the first.
  expect(edit).toMatchObject([{ message: expect.stringContaining('حُذف هذا السجل في هذه الأثناء') }, {}]);
  expect(stateOf(transfer)).toEqual(GONE);
});

// Every attempt would leave a transfer without exactly one side out and one side in that match.
// For example, 90 dollars arriving of the 100 that left is uneven, and a third row is one side too
// many. The last two cases start from no stored transfer: one names a group that has no other row,
// the other names none.
it.each<[string, (transfer: Transfer) => Write[]]>([
  ['without its other side', ({ out }) => [['delete', 'transactions', out]]],
  ['of another kind', ({ out }) => [['update', 'transactions', out, { kind: 'deducted_from_organization_capital' }]]],
  ['out of its transfer', ({ out }) => [['update', 'transactions', out, { transfer_group_id: null }]]],
  ['in another currency', ({ out }) => [['update', 'transactions', out, { amount: 100, currency: 'EUR' }]]],
  ['of another amount in the same currency', ({ into }) => [['update', 'transactions', into, { amount: 90 }]]],
  [
    'beside two others',
    ({ id }) => [
      ['insert', 'transactions', randomUUID(), { ...clinic, kind: IN, transfer_group_id: id, payment_group_id: id }],
    ],
  ],
  ['alone', () => [['insert', 'transactions', randomUUID(), { ...clinic, kind: IN, transfer_group_id: randomUUID() }]]],
  ['of no transfer', () => [['insert', 'transactions', randomUUID(), { ...clinic, kind: OUT, amount: 5 }]]],
])('a transfer has no side %s', (_case, attempt) => {
  const transfer = record('USD');
  const refused = rana.send(...attempt(transfer));
  // The pattern wants at least 20 characters after a colon, so the message has to give a reason
  // and not just a title.
  expect(refused).toMatchObject([{ code: 'does_not_fit', message: expect.stringMatching(/: .{20}/) }]);
  expect(stateOf(transfer)).toEqual({ amounts: [100, 100], told: [], hasPayment: true });
});

it('a transfer loses its wallet, but not its money, when the wallet was deleted meanwhile', () => {
  const transfer = record('USD');
  const wallet = randomUUID();
  rana.send(['insert', 'wallets', wallet, { ...clinic, name: 'الخزنة', currency: 'USD' }]);
  // The wallet is deleted before the transfer refers to it. The reference is then cleared on
  // arrival, and the change is accepted without it.
  rana.send(['delete', 'wallets', wallet]);
  expect(rana.send(['update', 'transactions', transfer.into, { wallet_id: wallet }])).toEqual([]);
  expect(rows.read('transactions', transfer.into)).toMatchObject({ wallet_id: null, amount: 100 });
});

it('a wallet is corrected once, however many devices correct it', () => {
  const id = randomUUID();
  // Sends the same id each time, as devices would that each make the same correction on their own.
  const correct = (amount: number, kind = 'added_to_organization_capital') =>
    rana.send(['insert', 'transactions', id, { ...clinic, kind, amount, currency: 'USD', paid_at: AT }]);
  // A repeat with the same content is accepted without effect; another amount or kind under that
  // id is refused, and the first row stays.
  expect([correct(20), correct(20)]).toEqual([[], []]);
  const others = [correct(30), correct(20, 'deducted_from_organization_capital')];
  for (const refused of others) expect(refused).toMatchObject([{ message: expect.stringContaining('في هذه الأثناء') }]);
  expect(rows.read('transactions', id)).toMatchObject({ amount: 20, kind: 'added_to_organization_capital' });
});

it('a member without the right to transfers changes none', () => {
  const { id, out } = record('USD');
  const attempts: Write[] = [
    ['delete', 'transactions', out],
    ['update', 'transactions', out, { amount: 90, currency: 'USD' }],
    ['delete', 'payment_groups', id],
    ['insert', 'transactions', randomUUID(), { ...clinic, kind: OUT, amount: 5 }],
    ['insert', 'transactions', randomUUID(), { ...clinic, kind: 'added_to_organization_capital', amount: 5 }],
  ];
  // Sent one at a time. Some of these, such as deleting one side, wouldn't fit for an owner
  // either, so the code shows that the missing right is what is reported.
  for (const attempt of attempts) expect(sami.send(attempt)).toMatchObject([{ code: 'forbidden' }]);
});
