import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, type RawBuilder, sql } from 'kysely';
import type { Bounds } from '../../../library/lists/paging/ListQuery';
import { dayConditions, TRANSACTION_ID } from '../transactionConditions';
import type { TransactionFilters } from '../transactionFilters';
import type { TransactionListRow } from './TransactionListRow';
import type { TransactionSortKey } from './transactionSorts';

type Placed = Pick<TransactionListRow, 'id' | 'paid_at' | 'due_at' | 'created_at' | 'payment_group_id'>;

/** Rows that stand together, in an order of their own. */
type Section = {
  /** What holds for its rows; several where each of them leads to an index of its own. */
  holds: readonly RawBuilder<boolean>[];
  /** The instant by which the filters' days choose. */
  at: RawBuilder<unknown>;
  has: (row: Placed) => boolean;
  isFalling: boolean;
  order: readonly RawBuilder<unknown>[];
  /** What tells where a row stands; never null, since nothing lies before or behind that. */
  place: readonly RawBuilder<unknown>[];
  placeOf: (row: Placed) => readonly (string | null)[];
};

const paidAt = sql.ref('transactions.paid_at');
const createdAt = sql.ref('transactions.created_at');
const group = sql.ref('transactions.payment_group_id');
/** The rows of one payment lie side by side. */
const ofPayment = [sql`coalesce(${group}, '')`, TRANSACTION_ID];
const dueAt = sql`coalesce(transactions.due_at, '')`;

const IS_DUE = sql<boolean>`${paidAt} is null`;
/** Not "is not null", for which no index is looked into. */
const IS_PAID = sql<boolean>`${paidAt} > ''`;
const isOnlyDue = ({ paid_at }: Placed) => paid_at === null;

/** What is due the longest comes first. */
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

/** The index of the times at which they were recorded knows nothing else of the rows. */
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

const compare = ({ place, placeOf }: Section, row: Placed, sign: '<' | '>', orSame: '' | '=') => {
  const [first, ...rest] = placeOf(row);
  // The first alone is what an index is entered by.
  return sql<boolean>`(${place[0]} ${sql.raw(`${sign}=`)} ${first}
    and (${sql.join(place)}) ${sql.raw(sign + orSame)} (${sql.join([first, ...rest])}))`;
};

type Options = {
  sort: TransactionSortKey;
  days: TransactionFilters;
  conditions: readonly RawBuilder<boolean>[];
  /** What the conditions read besides. */
  tables: readonly RawBuilder<unknown>[];
  bounds: Bounds<Placed>;
};

/** The ids of the money rows that meet the conditions, in their order and within the bounds. */
export const transactionStretch = (
  db: Kysely<ClinicDatabase>,
  { sort, days, conditions, tables, bounds: { after, upTo } }: Options,
) => {
  // The first says whose money it is.
  const isNarrowed = conditions.length > 1 || days.startDate !== null || days.endDate !== null;
  const sections = sectionsOf(sort, isNarrowed);
  const indexOf = (row: Placed | undefined) => (row ? sections.findIndex(({ has }) => has(row)) : -1);
  const [first, last] = [indexOf(after), indexOf(upTo)];
  const parts = sections.flatMap((section, index) => {
    if (index < first || (last >= 0 && index > last)) return [];
    const [before, behind] = section.isFalling ? (['>', '<'] as const) : (['<', '>'] as const);
    const all = [
      ...(after && index === first ? [compare(section, after, behind, '')] : []),
      ...(upTo && index === last ? [compare(section, upTo, before, '=')] : []),
      ...dayConditions(days, section.at),
      ...conditions,
    ];
    const terms = sql.join(section.order.map((term, place) => sql`${term} as ${sql.ref(`term_${place}`)}`));
    const rows = section.holds.map(
      (holds) => sql`select ${TRANSACTION_ID} as id, ${terms} from transactions
        where ${sql.join([holds, ...all], sql` and `)}`,
    );
    const direction = sql.raw(section.isFalling ? ' desc' : '');
    const order = section.order.map((_, place) => sql`${sql.ref(`term_${place}`)}${direction}`);
    return [{ rows: sql.join(rows, sql` union all `), order }];
  });
  const given = tables.length > 0 ? sql`with ${sql.join(tables)}` : sql``;
  const [only, ...more] = parts;
  if (only && more.length === 0) {
    let ids = db.selectFrom(sql<{ id: string }>`(${given} ${only.rows})`.as('stretch')).select('stretch.id');
    for (const term of only.order) ids = ids.orderBy(term as never);
    return ids;
  }
  // Without a limit the database would leave out the order of each.
  const inOrder = parts.map(({ rows, order }) => sql`select id from (${rows} order by ${sql.join(order)} limit -1)`);
  return db
    .selectFrom(sql<{ id: string }>`(${given} ${sql.join(inOrder, sql` union all `)})`.as('stretch'))
    .select('stretch.id');
};
