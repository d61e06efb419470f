import { foldArabicSql, foldText, withoutArticle } from '@quorvelane/domain/arabic';
import { type RawBuilder, sql } from 'kysely';
import { allHold } from '../allHold';
import { searchWords } from './searchWords';

const EXPRESSION = '?';
const [BEFORE = '', AFTER = ''] = foldArabicSql(EXPRESSION).split(EXPRESSION);

/** The pattern, with `\` as its escape, of folded texts that hold a typed one. */
export const containing = (term: string) => `%${foldText(term).replace(/[\\%_]/g, '\\$&')}%`;

/**
 * Whether a text of the database holds each typed word, however either is spelled, with its article or without. For few
 * rows: it uses no index.
 */
export const arabicLikeContains = (text: RawBuilder<unknown>, typed: string): RawBuilder<boolean> => {
  const folded = sql`${sql.raw(BEFORE)}${text}${sql.raw(AFTER)}`;
  const isLike = (word: string) => sql`${folded} like ${containing(word)} escape '\\'`;
  const words = searchWords(typed).map((word) => {
    const bare = withoutArticle(foldText(word));
    return bare === foldText(word) ? isLike(word) : sql`(${isLike(word)} or ' ' || ${isLike(` ${bare}`)})`;
  });
  return allHold(words);
};
