import { foldArabicSql, foldText } from '@quorvelane/domain/arabic';
import { type RawBuilder, sql } from 'kysely';

const EXPRESSION = '?';
const [BEFORE = '', AFTER = ''] = foldArabicSql(EXPRESSION).split(EXPRESSION);

/** Whether a text of the database holds a typed one, however either is spelled. For few rows: it uses no index. */
export const arabicLikeContains = (text: RawBuilder<unknown>, term: string): RawBuilder<boolean> => {
  const pattern = `%${foldText(term).replace(/[\\%_]/g, '\\$&')}%`;
  return sql`(${sql.raw(BEFORE)}${text}${sql.raw(AFTER)} like ${pattern} escape '\\')`;
};
