/*
 * Runs the list's queries against a real SQLite test database and compares the ids they return, in
 * order. `beforeAll` fills one small clinic, which `build` and `idsOf` query with filters and
 * typed text. The tests share that database, so one that adds money to this clinic deletes it
 * again, and the others work under an organization id of their own. Later tests walk through pages
 * with a cursor, partly while rows change, and one reads the query plan to see that indexes are
 * used.
 */
import { randomUUID } from 'node:crypto';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { createListIndexes } from '#/library/data/createListIndexes';
import { dbHelpers } from '#/library/data/dbHelpers';
import { configureFts } from '#/library/data/search/configureFts';
import type { Page } from '#/library/lists/paging/createPageReader';
import { cursorAfter, type PageCursor, rowsAfter } from '#/library/lists/paging/PageCursor';
import { updateRows } from '#/library/lists/paging/updateRows';
import { openTestDatabase } from '#test/openTestDatabase';
import { EMPTY_TRANSACTION_FILTERS, type TransactionFilters } from '../transactionFilters';
import { createBuildTransactionsListQuery } from './createBuildTransactionsListQuery';
import { decodeTransactionRow } from './transactionRows';
import { TRANSACTION_SORT_KEYS, type TransactionSortKey } from './transactionSorts';

/**
 * Set in `beforeAll`, which runs after the `it.each` tables have been evaluated; those can
 * therefore hold plain values but no queries.
 */
let database: Awaited<ReturnType<typeof openTestDatabase>>;

/** Local midnight of a day of March 2024, and times on it. */
const day = (date: number, hour = 0) => new Date(2024, 2, date, hour).toISOString();

/**
 * The defaults shape the expected lists: unpaid money first, then the oldest paid. The country
 * lets a number typed as 0944 match one saved with +963.
 */
const build = (filters: Partial<TransactionFilters> = {}, searchText = '', sort: TransactionSortKey = 'oldestPaid') =>
  createBuildTransactionsListQuery('clinic', { ...EMPTY_TRANSACTION_FILTERS, ...filters }, true, {
    sort,
    country: 'SY',
  })(database.db, 'sqlite3', dbHelpers, searchText);
const idsOf = async (...asked: Parameters<typeof build>) =>
  (await build(...asked).execute()).map(({ id }) => id).join(' ');

beforeAll(async () => {
  database = await openTestDatabase();
  await createListIndexes(database.powersync);
  await configureFts(database);
  // Ids are counted from 0 in each call, so a table filled by two calls needs explicit ids. An
  // `id` in the row wins, as the row is spread last.
  const add = <Table extends keyof ClinicDatabase>(table: Table, ...rows: Partial<ClinicDatabase[Table]>[]) =>
    database.insert(table as never, ...rows.map((row, index) => ({ id: `${table}-${index}`, ...row })));
  await add(
    'patient_profiles',
    { id: 'layan', organization_id: 'clinic', first_name: 'ليان', last_name: 'الأحمد' },
    {
      id: 'sami',
      organization_id: 'clinic',
      first_name: 'سامي',
      last_name: 'درويش',
      org_local_id: '21077',
      archived_at: day(9),
    },
  );
  await add('patient_phone_numbers', { patient_profile_id: 'layan', value: '+963944123456' });
  await add('treatment_types', { id: 'crown', name: 'تاج' } as never, { id: 'filling', name: 'حشوة' } as never);
  await add(
    'treatments',
    { id: 'done', patient_profile_id: 'layan', treatment_type_id: 'crown', starts_at: day(1), ends_at: day(2) },
    { id: 'planned', patient_profile_id: 'sami', treatment_type_id: 'filling' },
  );
  await add('treatment_tooth_associations', { treatment_id: 'done', tooth_id: 'Tooth36' });
  await add('user_organization_associations', { id: 'rana', user_id: 'u', organization_id: 'clinic' });
  await add('user_profiles', { user_id: 'u', first_name: 'رنا', last_name: 'الحلبي' });
  await add('wallets', { id: 'safe', name: 'الخزنة', organization_id: 'clinic' });
  await add('expense_categories', { id: 'rent', name: 'الإيجار', organization_id: 'clinic' });
  await add('labs', { id: 'lab', name: 'مخبر النور', organization_id: 'clinic' } as never);
  await add('lab_work_items', { id: 'work', name: 'تاج زيركون', lab_id: 'lab', treatment_id: 'done' });
  // An amount in another currency is searched only where lists show it: 3,000 counts because its
  // transaction is a wallet transfer, 4,000 because pounds are its transaction's preferred
  // currency. The third row has neither reason.
  await add(
    'transaction_other_currency_amounts',
    { transaction_id: 'into', currency: 'SYP', amount: 3000 },
    { transaction_id: 'crown', currency: 'SYP', amount: 4000 },
    // Converted by the server: no list shows it.
    { transaction_id: 'payout', currency: 'SYP', amount: 21077 },
  );
  await add('payment_groups', { id: 'group', kind: 'patient', notes: 'دفعة العائلة' } as never);
  const clinic = { organization_id: 'clinic', amount: 10, currency: 'USD' } as const;
  const income = { ...clinic, kind: 'paid_by_patient_to_organization' } as const;
  const expense = { ...clinic, kind: 'paid_by_organization_as_expense' } as const;
  // Several expectations hang on details here: `rent` has only a due date, `gloves` names a
  // category that does not exist, `lab` has its patient only through the treatment, `out` and
  // `into` share time and group, and `elsewhere` belongs to another clinic and must appear
  // nowhere.
  await add(
    'transactions',
    {
      ...income,
      id: 'crown',
      paid_at: day(1, 9),
      patient_profile_id: 'layan',
      treatment_id: 'done',
      wallet_id: 'safe',
      preferred_display_currency: 'SYP',
    },
    { ...income, id: 'filling', paid_at: day(2), patient_profile_id: 'sami', treatment_id: 'planned' },
    { ...clinic, id: 'deposit', kind: 'paid_by_patient_as_credit', paid_at: day(3), patient_profile_id: 'sami' },
    { ...expense, id: 'rent', due_at: day(20), expense_category_id: 'rent' },
    {
      ...expense,
      id: 'gloves',
      paid_at: day(4),
      notes: 'قفّازات 12 علبة',
      currency: 'SYP',
      expense_category_id: 'deleted',
    },
    { ...expense, id: 'lab', paid_at: day(5), treatment_id: 'done', lab_work_item_id: 'work' },
    {
      ...clinic,
      id: 'payout',
      kind: 'paid_by_organization_to_organization_member',
      paid_at: day(6),
      payee_organization_association_id: 'rana',
      created_by_member_id: 'rana',
    },
    { ...clinic, id: 'found', amount: 210, kind: 'added_to_organization_capital', paid_at: day(7) },
    {
      ...clinic,
      id: 'out',
      kind: 'transferred_out_of_wallet',
      paid_at: day(8),
      payment_group_id: 'group',
      wallet_id: 'safe',
    },
    {
      ...clinic,
      id: 'into',
      amount: 10.5,
      kind: 'transferred_into_wallet',
      paid_at: day(8),
      payment_group_id: 'group',
    },
    { ...income, id: 'elsewhere', organization_id: 'other', paid_at: day(1) },
  );
});
afterAll(() => database.powersync.close());

/**
 * In the order of `oldestPaid`: the unpaid `rent` leads although its date, the 20th, is the
 * latest, and `into` precedes `out` by id.
 */
const ALL = 'rent crown filling deposit gloves lab payout found into out';

// An empty array filters nothing. Values within one filter widen the result, while different
// filters usually narrow each other; but `payout` stays when its beneficiary is combined with
// 'income'. `default:SYP` finds `gloves`, which is in pounds and names no wallet. Days are given
// by their midnight and the end day counts whole: from day 1 to day 1 finds `crown`, paid at nine.
it.each<[Partial<TransactionFilters>, string]>([
  [{}, ALL],
  [{ transactionTypes: [], walletKeys: [] }, ALL],
  [{ transactionTypes: ['income'] }, 'crown filling'],
  [{ transactionTypes: ['expense'] }, 'rent gloves lab payout'],
  [{ transactionTypes: ['credit', 'balance'] }, 'deposit found'],
  [{ transactionTypes: ['transfer'] }, 'into out'],
  [{ walletKeys: ['safe'] }, 'crown out'],
  [{ walletKeys: ['safe', 'default:SYP'] }, 'crown gloves out'],
  [{ beneficiaryMemberIds: ['rana'] }, 'payout'],
  [{ beneficiaryMemberIds: ['rana'], transactionTypes: ['income'] }, 'payout'],
  [{ patientProfileIds: ['layan'] }, 'crown lab'],
  [{ patientProfileIds: ['layan', 'sami'] }, 'crown filling deposit lab'],
  [{ patientProfileIds: ['layan'], treatmentId: 'done', transactionTypes: ['expense'] }, 'lab'],
  [{ treatmentTypeIds: ['filling'] }, 'filling'],
  [{ treatmentStatuses: ['done'] }, 'crown lab'],
  [{ treatmentStatuses: ['ongoing', 'upcoming'] }, 'filling'],
  [{ expenseCategoryIds: ['rent'] }, 'rent'],
  // Patients' payments have none either.
  [{ expenseCategoryIds: [null] }, 'gloves lab payout'],
  [{ expenseCategoryIds: [null], transactionTypes: ['expense', 'balance'] }, 'gloves lab payout found'],
  // The whole of the last day, and what was due on it.
  [{ startDate: day(1), endDate: day(1) }, 'crown'],
  [{ startDate: day(7) }, 'rent found into out'],
  [{ endDate: day(3) }, 'crown filling deposit'],
])('the filters %j leave %j', async (filters, expected) => {
  expect(await idsOf(filters)).toBe(expected);
});

// Each word must match, but they may match different fields. A number alone is taken as an amount
// first: 210 finds only `found`, while next to a name it also matches the file number 21077, which
// begins with it. An amount may be a payment's total, as 10 + 10.5 = 20.5, and 3.000 means 3,000
// in pounds. Arabic digits count like Latin ones, and blanks narrow nothing.
it.each([
  ['  ', ALL],
  ['ليان', 'crown lab'],
  ['تاج', 'crown lab'],
  ['سامي حشوه', 'filling'],
  ['قفازات', 'gloves'],
  ['١٢ علبة', 'gloves'],
  ['ليان قفازات', ''],
  ['احمد ليان', 'crown lab'],
  ['0944', 'crown lab'],
  ['تاج 0944', 'crown lab'],
  ['سامي 210', 'filling deposit'],
  ['210', 'found'],
  ['٢١٠٫٠٠', 'found'],
  ['21077', 'filling deposit'],
  ['3,000', 'into'],
  ['3.000', 'into'],
  ['4000', 'crown'],
  ['20.5', 'into out'],
  ['%', ALL],
])('the search for %j finds %j', async (searchText, expected) => {
  expect(await idsOf({}, searchText)).toBe(expected);
});

// The added row has the typed amount, so it wins in the whole list. Once a day or patient filter
// leaves it out, the number is read as a file number again and that patient's two transactions
// return.
it('finds a file number where only money outside of the list has such an amount', async () => {
  const elsewhere = { id: 'as-much', organization_id: 'clinic', amount: 21077, currency: 'USD', paid_at: day(25) };
  await database.insert('transactions', elsewhere);
  expect(await idsOf({}, '21077')).toBe('as-much');
  expect(await idsOf({ endDate: day(20) }, '21077')).toBe('filling deposit');
  expect(await idsOf({ patientProfileIds: ['sami'] }, '21077')).toBe('filling deposit');
  await database.db.deleteFrom('transactions').where('id', '=', elsewhere.id).execute();
});

// Typed as 1.250, the text means 1,250 in dollars but 1.25 in dinars, which have thousandths.
// `cheap` has 1.25 in dollars and must stay out.
it('finds an amount as its currency means it', async () => {
  const paid = { organization_id: 'clinic', kind: 'paid_by_organization_as_expense', paid_at: day(25) };
  const rows = [
    { ...paid, id: 'dollars', amount: 1250, currency: 'USD' },
    { ...paid, id: 'dinars', amount: 1.25, currency: 'JOD' },
    { ...paid, id: 'cheap', amount: 1.25, currency: 'USD' },
  ] as const;
  await database.insert('transactions', ...rows);
  expect(await idsOf({}, '1.250')).toBe('dinars dollars');
  await database.db
    .deleteFrom('transactions')
    .where(
      'id',
      'in',
      rows.map(({ id }) => id),
    )
    .execute();
});

it('reads with each row all that lists show', async () => {
  const rows = new Map((await build().execute()).map((row) => [row.id, decodeTransactionRow(row)]));
  expect(rows.get('lab')).toMatchObject({
    patient_profile_id: 'layan',
    patient_first_name: 'ليان',
    treatment_type_name: 'تاج',
    tooth_ids_array: ['Tooth36'],
    lab_payee_name: 'مخبر النور',
    lab_work_item_name: 'تاج زيركون',
    other_currency_amounts: [],
  });
  expect(rows.get('payout')).toMatchObject({ organization_member_first_name: 'رنا', created_by_user_id: 'u' });
  expect(rows.get('rent')).toMatchObject({ expense_category_name: 'الإيجار', paid_at: null, patient_profile_id: null });
});

type Row = Awaited<ReturnType<ReturnType<typeof build>['execute']>>[number];
type Loaded = Page<Row, unknown, PageCursor<Row>>;

// `first` and `second` were paid in pounds, 230,000 + 345,000 = 575,000; `third` and `fourth` in
// dollars, 7 + 8 = 15. Both sums belong to one payment group, and a match on either finds the
// group's rows.
it('finds a payment for several things by the sum that its row shows, of the rows that the list has', async () => {
  const payment = { organization_id: 'bridges', payment_group_id: 'bridge', paid_at: day(2), currency: 'USD' } as const;
  const inPounds = { ...payment, preferred_display_currency: 'SYP', wallet_id: 'pounds' } as const;
  await database.insert(
    'transactions',
    { ...inPounds, id: 'first', amount: 20 },
    { ...inPounds, id: 'second', amount: 30 },
    { ...payment, id: 'third', amount: 7 },
    { ...payment, id: 'fourth', amount: 8, wallet_id: 'pounds' },
    { ...payment, id: 'other', amount: 500, payment_group_id: null },
  );
  const handedOver = (transaction_id: string, amount: number, updated_at = day(2)) => ({
    id: randomUUID(),
    ...{ transaction_id, amount, updated_at, currency: 'SYP' },
  });
  await database.insert(
    'transaction_other_currency_amounts',
    handedOver('first', 1, day(1)),
    handedOver('first', 230_000),
    handedOver('second', 345_000),
    // Converted by the server: no list shows it.
    handedOver('third', 80_500),
  );
  const find = async (typed: string, filters: Partial<TransactionFilters> = {}) => {
    const options = { sort: 'oldestPaid' } as const;
    const all = { ...EMPTY_TRANSACTION_FILTERS, ...filters };
    const build = createBuildTransactionsListQuery('bridges', all, true, options);
    return (await build(database.db, 'sqlite3', dbHelpers, typed).execute()).map(({ id }) => id).join(' ');
  };
  expect(await find('575000')).toBe('first fourth second third');
  expect(await find('15')).toBe('first fourth second third');
  // Without `third`, which names no wallet, the pounds still add up to 575,000, but the dollars
  // come to only 8, so 15 finds nothing.
  expect(await find('575000', { walletKeys: ['pounds'] })).toBe('first fourth second');
  expect(await find('15', { walletKeys: ['pounds'] })).toBe('');
  // 65 is 20 + 30 + 7 + 8, a sum that is never shown, since the first two rows count in pounds.
  expect(await find('65')).toBe('');
});

/** Another clinic's money, in which times are equal and payments lie across the edges of pages. */
const createCrowd = async () => {
  const organization_id = randomUUID();
  // As 7 and 23 share no divisor, the suffixes 00 to 22 occur once each, but not in the order of
  // insertion; two digits make text order equal number order. Indexes 0 to 2 are unpaid, the last
  // of them without a due date. The others fall on four days, up to six at the same instant.
  const rows = Array.from({ length: 23 }, (_, index) => ({
    id: `${organization_id}-${String((index * 7) % 23).padStart(2, '0')}`,
    organization_id,
    amount: index,
    paid_at: index < 3 ? null : day(1 + Math.floor(index / 6)),
    due_at: index < 2 ? day(20 - index) : null,
    created_at: day(1 + (index % 4)),
    payment_group_id: index % 3 === 0 ? null : `payment-${index % 3}`,
  }));
  await database.insert('transactions', ...rows);
  return { organization_id, ids: rows.map(({ id }) => id) };
};

it.each(TRANSACTION_SORT_KEYS)(
  '%s gives the same list page by page as in one query, whatever changes meanwhile',
  async (sort) => {
    const { organization_id, ids } = await createCrowd();
    const query = () =>
      createBuildTransactionsListQuery(organization_id, EMPTY_TRANSACTION_FILTERS, false, { sort })(
        database.db,
        'sqlite3',
        dbHelpers,
      );
    const pageAfter = async ({ items, nextCursor = 0 }: Loaded): Promise<Loaded> => {
      const rows = await rowsAfter(query(), nextCursor).limit(4).execute();
      return { items: [...items, ...rows], nextCursor: cursorAfter(query(), rows, { limit: 4 }) };
    };
    const wholeList = async () => (await query().execute()).map(({ id, paid_at }) => `${id} ${paid_at}`);
    let loaded = await pageAfter({ items: [], nextCursor: undefined });
    let changes = 0;
    while (loaded.nextCursor) {
      loaded = await pageAfter(loaded);
      // One after the other moves to another day, is paid, goes or comes, on either side of where the list has got to.
      const id = ids[(changes * 5) % ids.length] as string;
      const moved = { paid_at: day(1 + (changes % 5), 1), created_at: day(1 + (changes % 5), 1) };
      // Every third round deletes. The step of 5 reaches all 23 ids before one comes again, and
      // from then on a chosen row may already be gone.
      if (changes % 3 === 2) await database.db.deleteFrom('transactions').where('id', '=', id).execute();
      else await database.db.updateTable('transactions').set(moved).where('id', '=', id).execute();
      await database.insert('transactions', { id: randomUUID(), organization_id, ...moved });
      changes += 1;
      const outdated = new Set(loaded.items.map((row) => row.id));
      loaded = await updateRows({ query: query(), table: 'transactions', loaded, outdated });
      const shown = loaded.items.map((row) => `${row.id} ${row.paid_at}`);
      // What is loaded must be exactly the beginning of the current list, with no gap, repeat or
      // stale time.
      expect(shown).toEqual((await wholeList()).slice(0, shown.length));
      // A round adds one row and a page has room for four, so reading catches up; this stops a
      // cursor that goes in circles.
      if (changes > 30) throw new Error('The list has no end');
    }
    expect(loaded.items).toHaveLength((await wholeList()).length);
    // Unchanged, 23 rows make six pages, one before the loop and five in it; fewer rounds would
    // mean that paging was hardly tried.
    expect(changes).toBeGreaterThan(4);
  },
);

// The expected order has two parts: `n3` and `n1` of the patient whose whole name was typed, one
// of them through a treatment, then the other finds, with the unpaid `due` in front. `longer`
// merely begins with the typed name, and `bill` has it in its notes.
it('begins a search with the money of the very patient who was typed, page by page, and leaves out no other', async () => {
  const clinic = { organization_id: randomUUID() };
  await database.insert(
    'patient_profiles',
    { id: 'noor', first_name: 'نور', ...clinic },
    { id: 'longer', first_name: 'نور', last_name: 'الحمصي', ...clinic },
  );
  await database.insert('treatments', { id: 'of-noor', patient_profile_id: 'noor' });
  await database.insert(
    'transactions',
    { id: 'n1', paid_at: day(1), patient_profile_id: 'noor', ...clinic },
    { id: 'l2', paid_at: day(2), patient_profile_id: 'longer', ...clinic },
    { id: 'n3', paid_at: day(3), treatment_id: 'of-noor', ...clinic },
    { id: 'bill', paid_at: day(4), notes: 'مخبر نور', ...clinic },
    { id: 'l5', paid_at: day(5), patient_profile_id: 'longer', ...clinic },
    { id: 'due', due_at: day(6), patient_profile_id: 'longer', ...clinic },
  );
  const query = () =>
    createBuildTransactionsListQuery(clinic.organization_id, EMPTY_TRANSACTION_FILTERS, false, {
      sort: 'recentlyPaid',
    })(database.db, 'sqlite3', dbHelpers, 'نور');
  // The two parts have two and four rows: pages of two end exactly between them, pages of three
  // reach across.
  for (const limit of [1, 2, 3, 4]) {
    let loaded: Loaded = { items: [], nextCursor: 0 };
    while (loaded.nextCursor !== undefined) {
      const rows = await rowsAfter(query(), loaded.nextCursor).limit(limit).execute();
      loaded = { items: [...loaded.items, ...rows], nextCursor: cursorAfter(query(), rows, { limit }) };
      const updated = await updateRows({ query: query(), table: 'transactions', loaded, outdated: new Set() });
      expect(updated.items.map(({ id }) => id)).toEqual(loaded.items.map(({ id }) => id));
    }
    expect(loaded.items.map(({ id }) => id).join(' ')).toBe('n3 n1 due l5 bill l2');
  }
});

it('finds a patient’s transactions by an index, however many others there are', async () => {
  const { sql, parameters } = build({ patientProfileIds: ['layan'] }).compile();
  const plan = await database.powersync.getAll(`explain query plan ${sql}`, [...parameters]);
  // Both searches have to use equality on an index, first by patient and then by treatment. The
  // index names are part of the pattern, so renaming one means changing it here.
  expect(JSON.stringify(plan)).toMatch(/transactions__patient \(<expr>=\?\).*transactions__treatment \(<expr>=\?\)/);
});

it('lists the longest due first, and the rows of a payment next to each other', async () => {
  const { organization_id } = await createCrowd();
  for (const sort of ['recentlyPaid', 'oldestPaid'] as const) {
    const rows = await createBuildTransactionsListQuery(organization_id, EMPTY_TRANSACTION_FILTERS, false, { sort })(
      database.db,
      'sqlite3',
      dbHelpers,
    ).execute();
    // The unpaid row without a due date precedes those of the 19th and 20th because an empty text
    // sorts first. The fourth row is the first paid one, from day 1 or day 4 depending on the
    // sort.
    expect(rows.slice(0, 4).map(({ due_at, paid_at }) => due_at ?? paid_at)).toEqual([
      null,
      day(19),
      day(20),
      sort === 'oldestPaid' ? day(1) : day(4),
    ]);
    // Keeps the last row of each run that shares time and group. At the end `next` is undefined,
    // which differs from null too, so the final run counts.
    const runs = rows.filter((row, index) => {
      const next = rows[index + 1];
      return row.payment_group_id !== next?.payment_group_id || row.paid_at !== next?.paid_at;
    });
    const payments = new Set(rows.slice(3).map((row) => `${row.paid_at} ${row.payment_group_id}`));
    // As many runs as distinct pairs means that no pair is split: the 20 paid rows make 12 of
    // each, three groups, null among them, on four days.
    expect(runs.filter(({ paid_at }) => paid_at !== null)).toHaveLength(payments.size);
  }
});
