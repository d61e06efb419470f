import { type RawBuilder, sql } from 'kysely';
import type { Bounds } from '../../../library/lists/paging/ListQuery';
import { dayConditions, TRANSACTION_ID } from '../transactionConditions';
import type { TransactionFilters } from '../transactionFilters';
import type { TransactionListRow } from './TransactionListRow';
import type { TransactionSortKey } from './transactionSorts';

type Placed = Pick<TransactionListRow, 'id' | 'paid_at' | 'due_at' | 'created_at' | 'payment_group_id'>;

/** Rows that stand together, in an order of their own. */
type Section = {
  holds: RawBuilder<boolean>;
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

const isOnlyDue = ({ paid_at }: Placed) => paid_at === null;

/** What is due the longest comes first. */
const DUE: Section = {
  holds: sql`${paidAt} is null`,
  at: sql.ref('transactions.due_at'),
  has: isOnlyDue,
  isFalling: false,
  order: [dueAt, ...ofPayment],
  place: [dueAt, ...ofPayment],
  placeOf: (row) => [row.due_at ?? '', row.payment_group_id ?? '', row.id],
};

const paid = (isFalling: boolean): Section => ({
  // Not "is not null", for which no index is looked into.
  holds: sql`${paidAt} > ''`,
  at: paidAt,
  has: (row) => !isOnlyDue(row),
  isFalling,
  order: [paidAt, group, TRANSACTION_ID],
  place: [paidAt, ...ofPayment],
  placeOf: (row) => [row.paid_at, row.payment_group_id ?? '', row.id],
});

const RECORDED: Section = {
  holds: sql`true`,
  at: sql`coalesce(${paidAt}, transactions.due_at)`,
  has: () => true,
  isFalling: true,
  order: [createdAt, TRANSACTION_ID],
  place: [createdAt, TRANSACTION_ID],
  placeOf: (row) => [row.created_at, row.id],
};

const SECTIONS: Readonly<Record<TransactionSortKey, readonly Section[]>> = {
  recentlyPaid: [DUE, paid(true)],
  oldestPaid: [DUE, paid(false)],
  recentlyRecorded: [RECORDED],
};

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
export const transactionStretch = ({ sort, days, conditions, tables, bounds: { after, upTo } }: Options) => {
  const sections = SECTIONS[sort];
  const indexOf = (row: Placed | undefined) => (row ? sections.findIndex(({ has }) => has(row)) : -1);
  const [first, last] = [indexOf(after), indexOf(upTo)];
  const parts = sections.flatMap((section, index) => {
    if (index < first || (last >= 0 && index > last)) return [];
    const [before, behind] = section.isFalling ? (['>', '<'] as const) : (['<', '>'] as const);
    const all = [
      section.holds,
      ...(after && index === first ? [compare(section, after, behind, '')] : []),
      ...(upTo && index === last ? [compare(section, upTo, before, '=')] : []),
      ...dayConditions(days, section.at),
      ...conditions,
    ];
    const direction = sql.raw(section.isFalling ? ' desc' : '');
    const order = sql.join(section.order.map((term) => sql`${term}${direction}`));
    // Without a limit the database would leave out the order.
    return [
      sql`select id from (select ${TRANSACTION_ID} as id from transactions
        where ${sql.join(all, sql` and `)} order by ${order} limit -1)`,
    ];
  });
  const given = tables.length > 0 ? sql`with ${sql.join(tables)}` : sql``;
  return sql<{ id: string }>`(${given} ${sql.join(parts, sql` union all `)})`;
};
