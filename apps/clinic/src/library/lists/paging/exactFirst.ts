import { type RawBuilder, sql } from 'kysely';
import type { Bounds, ListQuery } from './ListQuery';

type Stretch<Row> = Bounds<Row> & { limit?: number; offset?: number };

const stretchOf = <Row>(part: ListQuery<Row>, { limit, offset, ...bounds }: Stretch<Row>) => {
  const within = part.between?.(bounds) ?? part;
  if (limit === undefined) return within;
  return offset === undefined ? within.limit(limit) : within.limit(limit).offset(offset);
};

const lengthOf = async (part: ListQuery<unknown>) =>
  (await part.clearOrderBy().clearSelect().select(sql.lit(1).as('row')).execute()).length;

/** Say of a row in which part it is, and so where the page after it begins. Those of the last part have none. */
const MARKS = ['isExact', 'isNext'] as const;
export type Marked = { [Mark in (typeof MARKS)[number]]?: boolean };

/**
 * A list in two or three parts, each in the list's own order. They are read one after the other: to sort by what tells
 * them apart, SQLite would have to read every row.
 */
export const inParts = <Row>(
  list: ListQuery<Row>,
  parts: readonly ListQuery<Row>[],
  stretch?: Stretch<Row>,
): ListQuery<Row> => {
  const lastPlace = parts.length - 1;
  const placeOf = (row: Row) => {
    const place = MARKS.findIndex((mark) => (row as Marked)[mark]);
    return place < 0 ? lastPlace : place;
  };
  const marked = (rows: Row[], place: number) => {
    const mark = place < lastPlace && MARKS[place];
    return mark ? rows.map((row) => ({ ...row, [mark]: true })) : rows;
  };

  const readBetween = async ({ limit, after, upTo }: Stretch<Row>) => {
    const read: Row[] = [];
    const [first, last] = [after ? placeOf(after) : 0, upTo ? placeOf(upTo) : lastPlace];
    for (const [place, part] of parts.entries()) {
      if (place < first || place > last || read.length === limit) continue;
      const bounds = { after: place === first ? after : undefined, upTo: place === last ? upTo : undefined };
      const rows = await stretchOf(part, { ...bounds, limit: limit && limit - read.length }).execute();
      read.push(...marked(rows, place));
    }
    return read;
  };

  const readFrom = async ({ limit, offset = 0 }: Stretch<Row>) => {
    const read: Row[] = [];
    let above = offset;
    for (const [place, part] of parts.entries()) {
      if (read.length === limit) break;
      const rows = await stretchOf(part, { limit: limit && limit - read.length, offset: above }).execute();
      read.push(...marked(rows, place));
      if (rows.length > 0) above = 0;
      else if (above > 0 && place < lastPlace) above = Math.max(0, above - (await lengthOf(part)));
    }
    return read;
  };

  return {
    limit: (limit) => inParts(list, parts, { ...stretch, limit }),
    offset: (offset) => inParts(list, parts, { ...stretch, offset }),
    where: (condition) =>
      inParts(
        list.where(condition),
        parts.map((part) => part.where(condition)),
        stretch,
      ),
    ...(list.between && { between: (bounds) => inParts(list, parts, { ...stretch, ...bounds }) }),
    clearOrderBy: () => list.clearOrderBy(),
    clearSelect: () => list.clearSelect(),
    select: (selection) => list.select(selection),
    toOperationNode: () => list.toOperationNode(),
    compile: () => list.compile(),
    execute: () => (list.between ? readBetween : readFrom)(stretch ?? {}),
    ...(!stretch && { parts: () => parts }),
  };
};

/** The condition for all other rows. Of a row without a patient, the given one is null. */
export const isNot = (condition: RawBuilder<boolean>) => sql<boolean>`(${condition}) is not true`;

/** A searched list with the rows on top that are just what was typed, and all others below them. */
export const exactFirst = <Row>(list: ListQuery<Row>, isExact: RawBuilder<boolean>): ListQuery<Row> =>
  inParts(list, [list.where(isExact), list.where(isNot(isExact))]);
