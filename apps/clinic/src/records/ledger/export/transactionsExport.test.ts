/*
 * Checks what ends up in exported transaction files: the lines about the filters, the signed
 * amounts with their wallets, the labels and closing sum, and the columns of a single patient's
 * file. The tests build real payloads from the export configs, with one database that is filled
 * once and only read afterwards. Transaction rows are passed in directly, so the database serves
 * just to look up names.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { buildExportPayload } from '#/library/export/buildExportPayload';
import { isCustomWalletsEnabled$ } from '#/library/flags/featureFlags';
import { openTestDatabase } from '#test/openTestDatabase';
import type { TransactionListRow } from '../list/TransactionListRow';
import { EMPTY_TRANSACTION_FILTERS, type TransactionFilters } from '../transactionFilters';
import { allTransactionsExportConfig } from './allTransactionsExport';
import { transactionExportFilters } from './getTransactionFilterDescribers';
import { patientTransactionsExportConfig, patientTransactionsExportFilters } from './patientTransactionsExport';

const LOCALE = 'ar-SY-u-nu-latn';

let database: Awaited<ReturnType<typeof openTestDatabase>>;
beforeAll(async () => {
  database = await openTestDatabase();
  const { db } = database;
  const organization_id = 'clinic';
  // Beneficiaries are filtered by the id of this association, while the name hangs on the user id.
  // The two differ here, so mixing them up would show.
  await db
    .insertInto('user_organization_associations')
    .values({ id: 'rana', user_id: 'her', organization_id })
    .execute();
  await db.insertInto('user_profiles').values({ id: 'her', user_id: 'her', first_name: 'رنا' }).execute();
  await db.insertInto('patient_profiles').values({ id: 'layan', first_name: 'ليان', organization_id }).execute();
  await db.insertInto('treatment_types').values({ id: 'crown', name: 'تاج' }).execute();
  await db.insertInto('treatments').values({ id: 'her crown', treatment_type_id: 'crown' }).execute();
  await db.insertInto('expense_categories').values({ id: 'rent', name: 'إيجار', organization_id }).execute();
  await db.insertInto('wallets').values({ id: 'safe', name: 'الخزنة', currency: 'EUR', organization_id }).execute();
  // The spaces around the name are deliberate: the expected label has none.
  await db
    .insertInto('default_wallet_names')
    .values({ id: 'name', name: ' الدرج ', currency: 'USD', organization_id })
    .execute();
});
afterAll(() => database.powersync.close());

const about = { organizationId: 'clinic', organizationName: 'العيادة', locale: LOCALE };
/**
 * The same filters go in twice: to the config, which chooses labels and closing lines by them, and
 * to the payload, which describes them. Wallet names also have two sources: the column uses the
 * ones given here, the filter line those in the database.
 */
const exportAll = (chosen: Partial<TransactionFilters>, searchText = '', rows: TransactionListRow[] = []) => {
  const filters = { ...EMPTY_TRANSACTION_FILTERS, ...chosen };
  return buildExportPayload({
    ...about,
    db: database.db,
    config: allTransactionsExportConfig({
      locale: LOCALE,
      defaultWalletNames: { USD: 'الدرج' },
      displayCurrency: 'USD',
      includeCredits: false,
      filters,
    }),
    filters: transactionExportFilters(filters, searchText),
    rows,
  });
};

/**
 * Months count from 0, so this is 5 March. It is midnight in local time, so the expected day holds
 * in whichever time zone the tests run.
 */
const midnight = new Date(2026, 2, 5).toISOString();

// Each case has the filters, the search text and the expected lines. Ids named 'gone' exist
// nowhere: alone they give no line, and among others they are skipped. A default wallet without a
// stored name, as for SAR, still gets a label from its currency.
it.each<[Partial<TransactionFilters>, string, string[]]>([
  [{}, ' ', []],
  [{ transactionTypes: ['income', 'transfer'] }, '', ['النوع: الدخل، التحويلات بين المحافظ']],
  [{ startDate: midnight, endDate: midnight }, '', ['من تاريخ: 5 آذار 2026', 'إلى تاريخ: 5 آذار 2026']],
  [
    { patientProfileIds: ['layan'], treatmentId: 'her crown', treatmentStatuses: ['done'] },
    '',
    ['المريض: ليان', 'المعالجة: تاج', 'حالة المعالجة: منتهية'],
  ],
  [{ treatmentId: 'gone' }, '', []],
  [{ expenseCategoryIds: [null] }, '', ['فئة النفقة: (غير مصنّفة)']],
  [{ expenseCategoryIds: [null, 'rent'] }, '', ['فئة النفقة: إيجار، (غير مصنّفة)']],
  [{ beneficiaryMemberIds: ['rana'] }, ' تاج ', ['المستفيد: رنا', 'البحث: «تاج»']],
  [
    { walletKeys: ['safe', 'default:USD', 'gone', 'default:SAR'] },
    '',
    ['المحفظة: الخزنة (يورو)، الدرج (دولار أمريكي)، محفظة ريال سعودي'],
  ],
  [{ walletKeys: ['gone'] }, '', []],
])('lists the filters %j and the search "%s" in the file', async (filters, searchText, lines) => {
  expect((await exportAll(filters, searchText)).filterSummary).toEqual(lines);
});

/**
 * Has only the fields that the cases need, hence the cast. Without `paid_at` it counts as unpaid;
 * tests that need a paid row add the date.
 */
const payment = {
  kind: 'paid_by_patient_to_organization',
  amount: 100,
  currency: 'USD',
  preferred_display_currency: null,
  other_currency_amounts: [],
  wallet_id: null,
  wallet_name: null,
} as unknown as TransactionListRow;

// Each case changes a few fields of the payment above. Money handed over in another currency is
// listed as 375 SAR and belongs to the SAR wallet, not to that of the 100 USD it is worth.
// Expenses and outgoing transfers turn negative, and 590.290000000008 is rounded to 590.29.
it.each<[string, Partial<TransactionListRow>, [amount: number, currency: string, wallet: string]]>([
  ['a payment', {}, [100, 'USD', 'الدرج (دولار أمريكي)']],
  [
    'a payment in another currency',
    { preferred_display_currency: 'SAR', other_currency_amounts: [{ currency: 'SAR', amount: 375 }] },
    [375, 'SAR', 'المحفظة الافتراضية (ريال سعودي)'],
  ],
  [
    'an expense from a wallet',
    { kind: 'paid_by_organization_as_expense', currency: 'EUR', wallet_id: 'safe', wallet_name: 'الخزنة' },
    [-100, 'EUR', 'الخزنة (يورو)'],
  ],
  [
    'a correction',
    { kind: 'added_to_organization_capital', amount: 590.290000000008 },
    [590.29, 'USD', 'الدرج (دولار أمريكي)'],
  ],
  [
    'a wallet that has not arrived yet',
    { kind: 'transferred_out_of_wallet', wallet_id: 'safe' },
    [-100, 'USD', 'محفظة (دولار أمريكي)'],
  ],
])('writes signed amounts with their wallet: %s', async (_case, row, expected) => {
  isCustomWalletsEnabled$.set(true);
  const { rows, columns } = await exportAll({}, '', [{ ...payment, ...row }]);
  // Set back before the expectations, so that a failing one doesn't leave the flag on for later
  // tests.
  isCustomWalletsEnabled$.set(false);
  // Cells are found by the header of their column, so the test doesn't depend on the order of
  // columns.
  const cellUnder = (title: string) => rows[0]?.[columns.findIndex(({ header }) => header === title)]?.raw;
  expect(['المبلغ', 'العملة', 'المحفظة'].map(cellUnder)).toEqual(expected);
});

it('marks rows that don’t count yet, and ends with the sum of the daily totals on screen', async () => {
  const paid = { ...payment, paid_at: midnight };
  const { rows, columns } = await exportAll({}, '', [
    { ...paid, kind: 'paid_by_patient_as_credit' },
    { ...paid, kind: 'patient_credit_applied_to_treatment' },
    { ...paid, kind: 'paid_by_organization_as_expense', amount: 30 },
    { ...paid, currency: 'EUR', amount: 9, other_currency_amounts: [{ currency: 'USD', amount: 10 }] },
    { ...paid, currency: 'EUR', amount: 9 },
    // Not paid yet.
    { ...payment, paid_at: null },
    { ...payment, paid_at: null, is_void_promise: true },
  ]);
  // The closing line is the last of these rows, with its title in the column of kinds and its
  // remarks in that of notes.
  const texts = rows.map((row) =>
    ['النوع', 'المبلغ', 'العملة', 'ملاحظات'].map(
      (title) => row[columns.findIndex(({ header }) => header === title)]?.raw,
    ),
  );
  const kinds = texts.map(([kind]) => kind);
  // No type and no wallet is chosen, so credit counts when it is used: the deposit is marked, the
  // payment made with it is not.
  expect(kinds.slice(0, 2)).toEqual(['إيداع رصيد (يُحتسب عند استخدامه)', 'دفعة من رصيد المريض']);
  // The last entry is the closing line, so this slice takes the two unpaid rows before it.
  expect(kinds.slice(-3, -1)).toEqual(['دفعة من مريض (لم تُدفع بعد)', 'دفعة من مريض (لم تعد مطلوبة)']);
  // Counted are 100 from used credit, -30 for the expense and 10 for the euros with a recorded
  // dollar value: 80. The deposit and the unpaid rows add nothing. The other 9 euros have no
  // dollar value, so the remark reports one transaction as left out, after the one about recorded
  // rates.
  expect(texts.at(-1)).toEqual([
    'الصافي',
    80,
    'USD',
    expect.stringMatching(/أسعار الصرف المسجّلة.*لا يشمل هذا المجموع معاملة واحدة بعملة أخرى/),
  ]);
});

it('exports one patient’s transactions, without a column for the patient', async () => {
  // The patient stays in the config's filters, but `patientTransactionsExportFilters` drops them
  // from those described, so the summary names only the treatment.
  const filters = { ...EMPTY_TRANSACTION_FILTERS, patientProfileIds: ['layan'], treatmentId: 'her crown' };
  const { columns, rows, filterSummary } = await buildExportPayload({
    ...about,
    db: database.db,
    config: patientTransactionsExportConfig({ locale: LOCALE, displayCurrency: 'USD', filters, readsCredit: true }),
    filters: patientTransactionsExportFilters(filters),
    rows: [
      {
        ...payment,
        preferred_display_currency: 'SAR',
        other_currency_amounts: [{ currency: 'SAR', amount: 375 }],
        treatment_type_name: 'تاج',
        paid_at: midnight,
        due_at: null,
        notes: null,
        group_notes: 'نقدًا',
      },
    ],
  });
  expect(filterSummary).toEqual(['المعالجة: تاج']);
  // The payment was made in SAR for something priced in USD, so both columns of its worth are
  // filled: 375 SAR handed over, worth 100 USD. Missing notes become an empty text, while a
  // missing date stays null. The payload puts the row number in front.
  expect(rows[0]?.map(({ raw }, index) => [columns[index]?.header, raw])).toEqual([
    ['#', 1],
    ['نوع المعالجة', 'تاج'],
    ['النوع', 'دفعة من مريض'],
    ['المبلغ', 375],
    ['العملة', 'SAR'],
    ['ما يعادله', 100],
    ['بعملة', 'USD'],
    ['تاريخ الدفع', midnight],
    ['تاريخ الوجوب', null],
    ['ملاحظات', ''],
    ['ملاحظة الدفعة', 'نقدًا'],
  ]);
});
