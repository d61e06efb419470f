import { foldArabicSql } from '@quorvelane/domain/arabic';
import { type RawBuilder, sql } from 'kysely';

/** All characters up to the Arabic letters but the digits: they are cut off to find the number in a name. */
const NO_DIGITS = String.fromCharCode(
  ...Array.from({ length: 0x64a }, (_, index) => index + 1).filter((code) => code < 48 || code > 57),
);

/**
 * Orders a few rows by a name and the number in it, however its digits are written: the second chair comes before the
 * tenth.
 *
 *     db.selectFrom('chairs').selectAll().orderBy(nameOrder('name'))
 */
export const nameOrder = (column: string): RawBuilder<string> =>
  sql`(select rtrim(substr(name, 1, length(name) - length(number))) || printf(' %012d', cast(number as integer)) || number
    from (select name, ltrim(name, ${NO_DIGITS}) as number from (select ${sql.raw(foldArabicSql(column))} as name)))`;
