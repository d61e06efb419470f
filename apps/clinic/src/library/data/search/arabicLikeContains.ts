import { foldArabicSql, foldText, withoutArticle } from '@quorvelane/domain/arabic';
import { type RawBuilder, sql } from 'kysely';
import { allHold } from '../allHold';
import { searchWords } from './searchWords';

const EXPRESSION = '?';
const [BEFORE = '', AFTER = ''] = foldArabicSql(EXPRESSION).split(EXPRESSION);

/** The LIKE pattern, with `\` as its escape character, for folded texts that contain a typed one. */
export const containing = (term: string) => `%${foldText(term).replace(/[\\%_]/g, '\\$&')}%`;

/**
 * Whether a column's text contains each typed word, in any spelling, with or without its article. It uses no index, so
 * it is for few rows only.
 */
export const arabicLikeContains = (text: RawBuilder<unknown>, typed: string): RawBuilder<boolean> => {
  const folded = sql`${sql.raw(BEFORE)}${text}${sql.raw(AFTER)}`;
  const isLike = (word: string) => sql`${folded} like ${containing(word)} escape '\\'`;
  const words = searchWords(typed).map((word) => {
    const bare = withoutArticle(word);
    return bare === word ? isLike(word) : sql`(${isLike(word)} or ' ' || ${isLike(` ${bare}`)})`;
  });
  return allHold(words);
};
