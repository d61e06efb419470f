import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, type RawBuilder, sql } from 'kysely';
import type { Bounds } from '#/library/lists/paging/ListQuery';
import { dayConditions, TRANSACTION_ID } from '../transactionConditions';
import type { TransactionFilters } from '../transactionFilters';
import type { TransactionListRow } from './TransactionListRow';
import type { TransactionSortKey } from './transactionSorts';

/*
 * Keyset pagination for the clinic's money: a page begins behind the last row of the one before, found by that row's
 * sort keys, and not behind a number of rows (`offset`). So no row is missing or doubled when others come and go
 * meanwhile, and the last page is found as fast as the first.
 *
 * Most orders have two sections, each sorted in its own way: what is still due, then what is paid. A section is a query
 * that one index can answer, and `union all` puts them one after the other, so a page may begin in one and end in the
 * next. Only ids are selected here; `completedList` reads the rows.
 */

/** A row's sort keys. They suffice to continue behind it, even if it has been changed or deleted since. */
type Placed = Pick<TransactionListRow, 'id' | 'paid_at' | 'due_at' | 'created_at' | 'payment_group_id'>;

type Section = {
  /**
   * The condition for the section's rows. Several conditions become queries joined by `union all`, each with its own
   * index.
   */
  holds: readonly RawBuilder<boolean>[];
  /** The instant that the filter by date compares. */
  at: RawBuilder<unknown>;
  has: (row: Placed) => boolean;
  isFalling: boolean;
  order: readonly RawBuilder<unknown>[];
  /** The sort keys as the cursor compares them. Never null: in SQL nothing is smaller or larger than null. */
  place: readonly RawBuilder<unknown>[];
  placeOf: (row: Placed) => readonly (string | null)[];
};

const paidAt = sql.ref('transactions.paid_at');
const createdAt = sql.ref('transactions.created_at');
const group = sql.ref('transactions.payment_group_id');
/** Keeps the rows of a payment group next to each other. */
const ofPayment = [sql`coalesce(${group}, '')`, TRANSACTION_ID];
const dueAt = sql`coalesce(transactions.due_at, '')`;

const IS_DUE = sql<boolean>`${paidAt} is null`;
/** Not "is not null": SQLite would use no index for that. */
const IS_PAID = sql<boolean>`${paidAt} > ''`;
const isOnlyDue = ({ paid_at }: Placed) => paid_at === null;

/** Unpaid rows, the longest due first. */
const DUE: Section = {
  holds: [IS_DUE],
  at: sql.ref('transactions.due_at'),
  has: isOnlyDue,
  isFalling: false,
  order: [dueAt, ...ofPayment],
  place: [dueAt, ...ofPayment],
  placeOf: (row) => [row.due_at ?? '', row.payment_group_id ?? '', row.id],
};

const paid = (isFalling: boolean): Section => ({
  holds: [IS_PAID],
  at: paidAt,
  has: (row) => !isOnlyDue(row),
  isFalling,
  order: [paidAt, group, TRANSACTION_ID],
  place: [paidAt, ...ofPayment],
  placeOf: (row) => [row.paid_at, row.payment_group_id ?? '', row.id],
});

/**
 * The index by recording time has no other columns. With more conditions, the index of the other sections is faster.
 */
const recorded = (isNarrowed: boolean): Section => ({
  holds: isNarrowed ? [IS_DUE, IS_PAID] : [sql`true`],
  at: sql`coalesce(${paidAt}, transactions.due_at)`,
  has: () => true,
  isFalling: true,
  order: [createdAt, TRANSACTION_ID],
  place: [createdAt, TRANSACTION_ID],
  placeOf: (row) => [row.created_at, row.id],
});

const sectionsOf = (sort: TransactionSortKey, isNarrowed: boolean): readonly Section[] =>
  sort === 'recentlyRecorded' ? [recorded(isNarrowed)] : [DUE, paid(sort === 'recentlyPaid')];

/** The condition that a row lies before or behind a given one. */
const compare = ({ place, placeOf }: Section, row: Placed, sign: '<' | '>', orSame: '' | '=') => {
  const [first, ...rest] = placeOf(row);
  // The first key is also compared alone: only by that condition can SQLite search the index.
  return sql<boolean>`(${place[0]} ${sql.raw(`${sign}=`)} ${first}
    and (${sql.join(place)}) ${sql.raw(sign + orSame)} (${sql.join([first, ...rest])}))`;
};

type Options = {
  sort: TransactionSortKey;
  days: TransactionFilters;
  conditions: readonly RawBuilder<boolean>[];
  /** Common table expressions that the conditions refer to. */
  tables: readonly RawBuilder<unknown>[];
  bounds: Bounds<Placed>;
};

/** The ids of the money rows that meet the conditions, in their order and within the bounds. */
export const transactionIdsBetween = (
  db: Kysely<ClinicDatabase>,
  { sort, days, conditions, tables, bounds: { after, upTo } }: Options,
) => {
  // The first condition is always there: it selects the clinic.
  const isNarrowed = conditions.length > 1 || days.startDate !== null || days.endDate !== null;
  const sections = sectionsOf(sort, isNarrowed);
  const indexOf = (row: Placed | undefined) => (row ? sections.findIndex(({ has }) => has(row)) : -1);
  const [first, last] = [indexOf(after), indexOf(upTo)];
  const parts = sections.flatMap((section, index) => {
    if (index < first || (last >= 0 && index > last)) return [];
    const [before, behind] = section.isFalling ? (['>', '<'] as const) : (['<', '>'] as const);
    const bounds = [
      ...(after && index === first ? [compare(section, after, behind, '')] : []),
      ...(upTo && index === last ? [compare(section, upTo, before, '=')] : []),
      ...dayConditions(days, section.at),
    ];
    const terms = sql.join(section.order.map((term, place) => sql`${term} as ${sql.ref(`term_${place}`)}`));
    // Of several lower bounds SQLite searches the index by the first: "paid at all" would lead through all years.
    const rows = section.holds.map(
      (holds) => sql`select ${TRANSACTION_ID} as id, ${terms} from transactions
        where ${sql.join([...bounds, holds, ...conditions], sql` and `)}`,
    );
    const direction = sql.raw(section.isFalling ? ' desc' : '');
    const order = section.order.map((_, place) => sql`${sql.ref(`term_${place}`)}${direction}`);
    return [{ rows: sql.join(rows, sql` union all `), order }];
  });
  const given = tables.length > 0 ? sql`with ${sql.join(tables)}` : sql``;
  const [only, ...more] = parts;
  if (only && more.length === 0) {
    let ids = db.selectFrom(sql<{ id: string }>`(${given} ${only.rows})`.as('page')).select('page.id');
    for (const term of only.order) ids = ids.orderBy(term as never);
    return ids;
  }
  // SQLite ignores the order of a subquery that has no limit.
  const inOrder = parts.map(({ rows, order }) => sql`select id from (${rows} order by ${sql.join(order)} limit -1)`);
  return db
    .selectFrom(sql<{ id: string }>`(${given} ${sql.join(inOrder, sql` union all `)})`.as('page'))
    .select('page.id');
};
