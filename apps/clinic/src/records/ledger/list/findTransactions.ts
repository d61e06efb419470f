import { CURRENCIES_WITH_THOUSANDTHS } from '@quorvelane/domain/currencies';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { WALLET_TRANSFER_KINDS } from '@quorvelane/domain/transactionKinds';
import { type Kysely, type RawBuilder, sql } from 'kysely';
import { allHold } from '#/library/data/allHold';
import { among } from '#/library/data/among';
import { anyHolds } from '#/library/data/anyHolds';
import { embedSql } from '#/library/data/embedSql';
import { getMatchingIdsQuery } from '#/library/data/search/searchTables';
import { searchWords } from '#/library/data/search/searchWords';
import { exactFirst } from '#/library/lists/paging/exactFirst';
import type { ListQuery } from '#/library/lists/paging/ListQuery';
import { latestConversionAmountSql } from '#/records/money/convertedAmountSql';
import { PHONE_NUMBERS_BEGIN, patientsCalled, patientsLike } from '#/records/patients/patientsLike';
import { treatmentTypesNamedLike } from '#/records/services/treatmentTypeNames';
import { TREATMENT_ID, TREATMENT_PATIENT, TREATMENT_SERVICE } from '#/records/treatments/list/treatmentOrderColumns';
import { toPlainNumbers } from '#/utils/toPlainNumbers';
import { TRANSACTION_ID } from '../transactionConditions';

type Condition = RawBuilder<boolean>;

type Search = {
  organizationId: string;
  /** The clinic's country, for phone numbers that are typed without a country code. */
  country?: string | null;
  typed: string;
  /** Which of the clinic's `transactions` the list has. */
  listed: readonly Condition[];
  /** Further conditions under which a word is found. */
  isAlsoFound?: (word: string) => readonly Condition[];
};

const idsLike = (word: string, table: string) => embedSql(...getMatchingIdsQuery(word, table));

/** The amount that was typed, in a currency. */
type AmountIn = (currency: RawBuilder<unknown>) => RawBuilder<unknown>;

/**
 * The typed text as an amount: "1.250" are 1,250 pounds, but 1.25 dinars. Undefined if it is none. Phone numbers, which
 * begin with a zero, are none.
 */
const amountOf = (typed: string): AmountIn | undefined => {
  const [inPounds, inDinars] = ['SYP', 'JOD'].map((currency) => toPlainNumbers(typed.trim(), '.', currency));
  if (!inPounds || !/^(?:[1-9]\d*|0(?=\.))(?:\.\d+)?$/.test(inPounds)) return undefined;
  if (inPounds === inDinars) return () => sql`${Number(inPounds)}`;
  return (currency) =>
    sql`iif(${currency} in ${among(CURRENCIES_WITH_THOUSANDTHS)}, ${Number(inDinars)}, ${Number(inPounds)})`;
};

/**
 * The payments that show this total: of what was handed over (see `amountAsPaid`), for the rows that the list has.
 * `limit -1` keeps SQLite from merging the queries: it would look for what was handed over at each use.
 */
const paymentsOfTotal = (conditions: readonly RawBuilder<unknown>[], amountIn: AmountIn) => {
  const shownIn = sql`iif(handed_over is null, currency, entered)`;
  return sql`select payment from (
      select *, case when entered <> currency
        then ${latestConversionAmountSql('listed.id', sql.ref('listed.entered'))} end as handed_over
      from (
        select ${TRANSACTION_ID} as id, paid_at, payment_group_id as payment, amount, currency,
          preferred_display_currency as entered
        from transactions where ${sql.join([sql`paid_at > '' and +payment_group_id > ''`, ...conditions], sql` and `)}
      ) as listed limit -1)
    group by paid_at, payment, ${shownIn}
    having abs(sum(coalesce(handed_over, amount)) - ${amountIn(shownIn)}) < 0.001`;
};

/**
 * The transactions with an amount: their own, the one handed over, or the total that their payment shows in this list.
 * Paid and unpaid rows are separate queries, so that the index of the ledger's lists covers them. Amounts that the server
 * has converted stand in no row of the lists.
 */
const rowsOfAmount = ({ organizationId, listed }: Search, amountIn: AmountIn) => {
  const amount = amountIn(sql`currency`);
  const ofClinic = sql`+organization_id = ${organizationId}`;
  const rowsWhere = (condition: RawBuilder<unknown>) =>
    sql`select ${TRANSACTION_ID} from transactions where ${condition}`;
  return sql.join(
    [
      rowsWhere(sql`paid_at > '' and ${ofClinic} and +amount = ${amount}`),
      rowsWhere(sql`paid_at is null and ${ofClinic} and +amount = ${amount}`),
      rowsWhere(sql`payment_group_id in (${paymentsOfTotal([ofClinic, ...listed], amountIn)})`),
      sql`select other.transaction_id from transaction_other_currency_amounts as other
        where +other.amount = ${amountIn(sql`other.currency`)} and exists (
          select 1 from transactions where transactions.id = other.transaction_id and ${ofClinic}
          and (preferred_display_currency = other.currency or kind in ${among(WALLET_TRANSFER_KINDS)}))`,
    ],
    sql` union all `,
  );
};

/**
 * Finds the transactions in which each typed word matches the amount, service, patient, note or payment note, and those
 * whose patient the patients' list would find by the whole text. The matches of each word are computed once, in a
 * common table expression.
 */
export const findTransactions = (
  db: Kysely<ClinicDatabase>,
  search: Search,
): { tables: RawBuilder<unknown>[]; conditions: Condition[] } => {
  const { organizationId, country, typed, listed, isAlsoFound = () => [] } = search;
  const isAmount = amountOf(typed) !== undefined;
  const words = isAmount ? [typed] : [...new Set(searchWords(typed))];
  if (words.length === 0) return { tables: [], conditions: [] };
  const tables: RawBuilder<unknown>[] = [];
  const addTable = (name: string, ids: RawBuilder<unknown>) => {
    const table = sql.raw(`${name}_${tables.length}`);
    tables.push(sql`${table}(id) as materialized (${ids})`);
    return table;
  };
  const isOfPatients = (ids: RawBuilder<unknown>, orTreatment = sql`false`): Condition[] => {
    const patients = addTable('patients', ids);
    const treatments = addTable(
      'treatments',
      sql`select ${TREATMENT_ID} from treatments where ${TREATMENT_PATIENT} in ${patients} or ${orTreatment}`,
    );
    return [sql`+transactions.patient_profile_id in ${patients}`, sql`+transactions.treatment_id in ${treatments}`];
  };

  const ofWords = words.map((word) => {
    const amount = amountOf(word);
    const amounts = amount === undefined ? [] : [addTable('amounts', rowsOfAmount(search, amount))];
    // A number may also be a patient's file number, but only if no listed transaction has such an amount: rows show no
    // file numbers.
    const isMeant = isAmount
      ? allHold(
          amounts.map(
            (table) =>
              sql`not exists (select 1 from transactions where ${sql.join([sql`transactions.id in ${table}`, ...listed], sql` and `)})`,
          ),
        )
      : sql.lit(words.length === 1 || !PHONE_NUMBERS_BEGIN.test(word));
    const patients = sql`select * from ${patientsLike(word, country)} where ${isMeant}`;
    return anyHolds([
      ...amounts.map((table) => sql<boolean>`${TRANSACTION_ID} in ${table}`),
      ...isOfPatients(patients, sql`${TREATMENT_SERVICE} in ${treatmentTypesNamedLike(db, organizationId, word)}`),
      sql`${TRANSACTION_ID} in ${idsLike(word, 'transactions')}`,
      sql`+transactions.payment_group_id in ${idsLike(word, 'payment_groups')}`,
      ...isAlsoFound(word),
    ]);
  });
  if (words.length === 1) return { tables, conditions: ofWords };
  const ofPatients = isOfPatients(sql`select * from ${patientsLike(typed, country)}`);
  return { tables, conditions: [anyHolds([allHold(ofWords), ...ofPatients])] };
};

/** A searched list of transactions with those of the patient on top whose number or whole name was typed. */
export const ofCalledFirst = <Row>(
  list: ListQuery<Row>,
  { country, typed }: Pick<Search, 'country' | 'typed'>,
): ListQuery<Row> => {
  if (searchWords(typed).length === 0) return list;
  const called = patientsCalled(typed, country);
  // As in the filter by patient, without the unary plus that would keep SQLite from the index of a patient's few rows.
  const isOfCalled = anyHolds([
    sql`transactions.patient_profile_id in ${called}`,
    sql`transactions.treatment_id in (select ${TREATMENT_ID} from treatments where patient_profile_id in ${called})`,
  ]);
  return exactFirst(list, isOfCalled);
};
