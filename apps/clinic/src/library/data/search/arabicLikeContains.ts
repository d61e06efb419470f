import { foldArabicSql, foldText } from '@quorvelane/domain/arabic';
import { type RawBuilder, sql } from 'kysely';

const EXPRESSION = '?';
const [BEFORE = '', AFTER = ''] = foldArabicSql(EXPRESSION).split(EXPRESSION);

/** The pattern, with `\` as its escape, of folded texts that hold a typed one. */
export const containing = (term: string) => `%${foldText(term).replace(/[\\%_]/g, '\\$&')}%`;

/** Whether a text of the database holds a typed one, however either is spelled. For few rows: it uses no index. */
export const arabicLikeContains = (text: RawBuilder<unknown>, term: string): RawBuilder<boolean> =>
  sql`(${sql.raw(BEFORE)}${text}${sql.raw(AFTER)} like ${containing(term)} escape '\\')`;
