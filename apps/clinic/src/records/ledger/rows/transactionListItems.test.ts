/*
 * Checks how ledger rows become what the list shows: signed amounts, entries by day and payment,
 * the date of a payment, the sides of a transfer and the naming of wallets. Tables of cases pass
 * rows from moneyRow to pure functions and compare the results. Cases state mainly the fields that
 * matter to them and rest on the fixture's defaults for the others, such as an incoming 100 USD
 * paid on 2 May, so a change to those defaults breaks expectations here.
 */
import { describe, expect, it } from 'vitest';
import { moneyRow } from '#test/moneyRow';
import type { TransactionListRow } from '../list/TransactionListRow';
import {
  buildTransactionListItems,
  paymentDateOf,
  paymentWalletDisplay,
  signedDisplayAmount,
  transferSidesOf,
} from './transactionListItems';

describe('the amount that a row shows', () => {
  // Recorded as 10 USD but to be shown in SYP. The cases that spread it differ in whether the SYP
  // amount is known and how much is still asked for.
  const inPounds = { preferred_display_currency: 'SYP', currency: 'USD', amount: 10 };
  // The sign comes from the kind: an expense or a deduction gives -100, while credit applied to a
  // treatment stays at 100. For the promise, 4 of 10 USD are still asked for, so 130,000 SYP
  // shrinks to 130,000 × 4 / 10 = 52,000. Null means that no amount can be shown, either because
  // the kind is unknown or because the currency is missing.
  it.each<[string, Partial<TransactionListRow>, ReturnType<typeof signedDisplayAmount>]>([
    ['what came in', {}, { currency: 'USD', amount: 100 }],
    ['what went out', { kind: 'paid_by_organization_as_expense' }, { currency: 'USD', amount: -100 }],
    ['what a correction took away', { kind: 'deducted_from_organization_capital' }, { currency: 'USD', amount: -100 }],
    ['credit that pays a treatment', { kind: 'patient_credit_applied_to_treatment' }, { currency: 'USD', amount: 100 }],
    [
      'what was handed over in another currency',
      { ...inPounds, other_currency_amounts: [{ currency: 'SYP', amount: 130_000 }] },
      { currency: 'SYP', amount: 130_000 },
    ],
    [
      'its own amount while the other is missing',
      { ...inPounds, other_currency_amounts: [{ currency: 'SYP', amount: null }] },
      { currency: 'USD', amount: 10 },
    ],
    [
      'what is still asked for of a promise',
      { ...inPounds, asked_amount: 4, other_currency_amounts: [{ currency: 'SYP', amount: 130_000 }] },
      { currency: 'SYP', amount: 52_000 },
    ],
    ['a kind made by a newer version', { kind: 'lent' as never }, null],
    ['a row without a currency', { currency: null }, null],
  ])('%s', (_case, row, shown) => expect(signedDisplayAmount(moneyRow({ id: 'a', ...row }))).toEqual(shown));
});

/** As "payment(a b)": a block with its rows. */
const outline = (rows: readonly TransactionListRow[], isByDay = true) =>
  buildTransactionListItems(rows, isByDay)
    .map((entry) => {
      // A heading without a day prints as "null:". That is the heading of unpaid rows as well as
      // the one that parts exact matches from the other finds.
      if (entry.type === 'header') return `${entry.day}:`;
      return entry.type === 'item' ? entry.key : `${entry.group.id}(${entry.group.rows.map(({ id }) => id).join(' ')})`;
    })
    .join(' ');

describe('the entries of a list', () => {
  const of = (payment: string | null, ...ids: string[]) => ids.map((id) => moneyRow({ id, payment_group_id: payment }));
  // Days are taken in local time. 10:00 UTC is still 3 May for offsets from -10 up to just below
  // +14 hours, so the expected headings don't depend on the usual time zones.
  const nextDay = { paid_at: '2026-05-03T10:00:00.000Z' };
  // A run of rows with one payment id becomes a block if it has several rows, a note that isn't
  // blank, or a transfer leg first. Rows are sorted into days before runs are formed, so one
  // payment on two days gives two blocks. Days keep the order in which they first appear, and the
  // last case starts that order anew below its "null:" heading.
  it.each<[string, TransactionListRow[], string]>([
    ['one row of a payment stands alone', of('payment', 'a'), '2026-05-02: a'],
    ['several are a block', [...of('payment', 'a', 'b'), ...of(null, 'c', 'd')], '2026-05-02: payment(a b) c d'],
    [
      'a note of spaces is none',
      [{ ...moneyRow({ id: 'a' }), payment_group_id: 'payment', group_notes: ' ' }],
      '2026-05-02: a',
    ],
    [
      'a note makes a block of one row',
      [{ ...moneyRow({ id: 'a' }), payment_group_id: 'payment', group_notes: 'دفعها والده' }],
      '2026-05-02: payment(a)',
    ],
    [
      'so does a transfer, even before its payment group has arrived',
      [moneyRow({ id: 'in', payment_group_id: 'transfer', kind: 'transferred_into_wallet' })],
      '2026-05-02: transfer(in)',
    ],
    [
      'each day has its own block',
      [...of('payment', 'a', 'b').map((row) => ({ ...row, ...nextDay })), ...of('payment', 'c', 'd')],
      '2026-05-03: payment(a b) 2026-05-02: payment(c d)',
    ],
    [
      'unpaid rows have a heading of their own',
      [moneyRow({ id: 'a', paid_at: null }), ...of(null, 'b')],
      'null: a 2026-05-02: b',
    ],
    [
      'what a search finds beside the very patient stands below, with days of its own',
      [{ ...moneyRow({ id: 'a' }), isExact: true }, { ...moneyRow({ id: 'b' }), ...nextDay }, moneyRow({ id: 'c' })],
      '2026-05-02: a null: 2026-05-03: b 2026-05-02: c',
    ],
  ])('%s', (_case, rows, entries) => expect(outline(rows)).toBe(entries));

  it('has no headings where the rows are not in the order of their days', () =>
    expect(outline([moneyRow({ id: 'a', ...nextDay }), ...of(null, 'b')], false)).toBe('a b'));

  it('gives two separate runs of one payment different keys', () => {
    // Row c parts the payment into two runs on the same day. The first block gets the plain key of
    // day and payment, and the second has the id of its first row, d, appended.
    const entries = buildTransactionListItems(
      [...of('payment', 'a', 'b'), ...of(null, 'c'), ...of('payment', 'd', 'e')],
      true,
    );
    // Four entries, so four keys: the heading, the block of a and b, the item c, and the block of
    // d and e.
    expect(new Set(entries.map(({ key }) => key)).size).toBe(4);
  });

  it('sums a block by currency, without unknown kinds', () => {
    // The payment claims four rows but three are passed, which is what makes the block partial.
    const payment = { payment_group_id: 'payment', group_row_count: 4 };
    // The first entry is the heading of the day, so it is skipped.
    const [, block] = buildTransactionListItems(
      [
        moneyRow({ id: 'a', ...payment, created_by_member_id: 'salma' }),
        moneyRow({ id: 'b', ...payment, created_by_member_id: 'salma', currency: 'SYP', amount: 5000 }),
        moneyRow({ id: 'c', ...payment, created_by_member_id: 'salma', kind: 'lent' as never }),
      ],
      true,
    );
    // Two currencies leave no single total, hence null. The row of unknown kind adds nothing to
    // the sums, yet it remains a row of the block and counts when the common creator is sought.
    expect(block).toMatchObject({
      group: {
        totals: [
          { currency: 'USD', amount: 100 },
          { currency: 'SYP', amount: 5000 },
        ],
        total: null,
        createdByMemberId: 'salma',
        isPartial: true,
      },
    });
  });
});

describe('the date of a payment', () => {
  // The order of recording is the reverse of the order of payment: `early` was recorded an hour
  // before `late` but is dated a day after it. Picking the earliest paid date would therefore fail
  // the first case.
  const late = moneyRow({ id: 'a', created_at: '2026-05-02T10:00:00Z', paid_at: '2026-05-02T00:00:00Z' });
  const early = moneyRow({ id: 'b', created_at: '2026-05-02T09:00:00Z', paid_at: '2026-05-03T00:00:00Z' });
  // Without a recording time a row sorts as Infinity, behind all recorded ones, although its paid
  // date is the earliest of the three. That date decides when no row has a recording time.
  const unrecorded = moneyRow({ id: 'c', created_at: null, paid_at: '2026-05-01T00:00:00Z' });
  it.each([
    ['that of the row recorded first', [unrecorded, late, early], early.paid_at],
    [
      'the earliest of rows that were never recorded',
      [{ ...unrecorded, paid_at: late.paid_at }, unrecorded],
      unrecorded.paid_at,
    ],
    ['none while nothing is paid', [{ ...early, paid_at: null }], null],
  ])('is %s', (_case, rows, date) => expect(paymentDateOf(rows)).toBe(date));
});

describe('the sides of a transfer', () => {
  const out = moneyRow({ id: 'out', kind: 'transferred_out_of_wallet', wallet_id: 'bank', wallet_name: 'البنك' });
  // This leg keeps the fixture's null wallet id. A null id still makes a full side, unlike a side
  // that is null as a whole because its leg wasn't found.
  const into = moneyRow({ id: 'in', kind: 'transferred_into_wallet', currency: 'SYP', amount: 5000 });
  const [bank, box] = [
    { legId: 'out', walletId: 'bank', walletName: 'البنك', currency: 'USD', amount: 100 },
    { legId: 'in', walletId: null, walletName: null, currency: 'SYP', amount: 5000 },
  ];
  // The map is keyed by the leg that the list has and holds the opposite one, so ['in', out]
  // supplies `from` when only `into` is listed. With both legs listed, their kinds decide the
  // sides, not their order.
  it.each([
    ['both are in the list', [into, out], [], { from: bank, to: box }],
    ['a filter left out where it came from', [into], [['in', out]], { from: bank, to: box }],
    ['a filter left out where it went', [out], [['out', into]], { from: bank, to: box }],
    ['the device has one leg', [into], [], { from: null, to: box }],
  ] as const)('%s', (_case, rows, others, sides) => expect(transferSidesOf(rows, new Map(others))).toEqual(sides));
});

describe('the wallet of a payment', () => {
  const [inBank, alsoInBank] = ['a', 'b'].map((id) => moneyRow({ id, wallet_id: 'bank' }));
  const inBox = moneyRow({ id: 'c' });
  // Wallets are compared by id together with currency. Two default wallets in USD and SYP thus
  // differ, but as neither has an id, no row is labelled. One named wallet among differing ones is
  // enough to label by row.
  it.each([
    [
      'is not named for default wallets of several currencies',
      [inBox, { ...inBox, currency: 'SYP' }],
      { header: null, perRow: false },
    ],
    ['is named once', [inBank, alsoInBank], { header: inBank, perRow: false }],
    ['is named once where all are in one default wallet', [inBox, inBox], { header: inBox, perRow: false }],
    ['is named with each row where they differ', [inBank, inBox], { header: null, perRow: true }],
  ])('%s', (_case, rows, display) => expect(paymentWalletDisplay(rows as TransactionListRow[])).toEqual(display));
});
