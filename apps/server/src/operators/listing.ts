import { z } from 'zod';
import type { Store } from '../store/store.ts';

/** What the console may ask of a list: a column's name there, and what it holds. */
type Fields = Readonly<Record<string, 'text' | 'instant'>>;

const COMPARISONS = { eq: '=', gt: '>', gte: '>=', lt: '<', lte: '<=' } as const;
const MOST_ROWS = 1000;

const valueSchemas = { text: z.string(), instant: z.date().transform((date) => date.toISOString()) };

const whereOf = (fields: Fields) =>
  z.union(
    Object.entries(fields).flatMap(([name, kind]) => [
      z.strictObject({
        field: z.literal(name),
        op: z.enum(Object.keys(COMPARISONS) as (keyof typeof COMPARISONS)[]),
        value: valueSchemas[kind].nullable(),
      }),
      z.strictObject({
        field: z.literal(name),
        op: z.literal('in'),
        value: z.array(valueSchemas[kind]).max(MOST_ROWS),
      }),
    ]),
  );

/** The input of a list: only these fields, and only comparisons that mean something for them. */
export const listInput = (fields: Fields) =>
  z.object({
    limit: z.int().min(0).optional(),
    offset: z.int().min(0).optional(),
    where: z.array(whereOf(fields)).max(20).optional(),
    orderBy: z
      .array(z.strictObject({ field: z.enum(Object.keys(fields)), direction: z.enum(['asc', 'desc']) }))
      .max(10)
      .optional(),
  });

type ListInput = z.output<ReturnType<typeof listInput>>;

/**
 * The rows that the input asks for. `listInput` has checked its names, so they can stand in the SQL text.
 *
 *     listRows(store, 'select id, level from system_alerts', input)
 */
export const listRows = <Row>(
  { sqlite }: Store,
  source: string,
  { limit = MOST_ROWS, offset = 0, where = [], orderBy = [] }: ListInput,
): Row[] => {
  const values: unknown[] = [];
  const bind = (value: unknown) => {
    values.push(value);
    return '?';
  };
  const conditions = where.map(({ field, op, value }) =>
    op === 'in'
      ? `"${field}" in (select value from json_each(${bind(JSON.stringify(value))}))`
      : // "is" for null alone: SQLite uses no index for "is ?".
        `"${field}" ${op === 'eq' && value === null ? 'is' : COMPARISONS[op]} ${bind(value)}`,
  );
  const order = orderBy.map(({ field, direction }) => `"${field}" ${direction}`);
  const sql = [
    `select * from (${source})`,
    conditions.length > 0 && `where ${conditions.join(' and ')}`,
    order.length > 0 && `order by ${order.join(', ')}`,
    `limit ${bind(Math.min(limit, MOST_ROWS))} offset ${bind(offset)}`,
  ];
  return sqlite.prepare<unknown[], Row>(sql.filter(Boolean).join(' ')).all(...values);
};
