import { cleanSearchTerm, foldWords } from '@quorvelane/domain/arabic';
import type { Marked } from '#/library/lists/paging/exactFirst';
import { getFullName } from '#/utils/getFullName';

type Found = Marked & Parameters<typeof getFullName>[0];

const bareNamesOf = (patient: Found) => foldWords(getFullName(patient)).map(([, bare]) => bare);

/**
 * Whether somebody who typed this can only have meant the first of the patients whom it finds. A whole name, file number
 * or telephone number means those who have just that; anything less means all whom it finds.
 */
export const isFirstMeant = (typed: string, [first, ...others]: readonly Found[]): boolean => {
  if (!first) return false;
  const words = foldWords(cleanSearchTerm(typed));
  const hasNumber = /\p{N}/u.test(typed);
  // A single name is half of that of others, though some patients have no more.
  if (first.isExact && (hasNumber || words.length > 1)) return !others.some(({ isExact }) => isExact);
  if (hasNumber) return others.length === 0;
  // "الياس" finds "ياسر", too, as if it began with an article. Only "الخطيب" and "خطيب" may be one name.
  const isNamed = (patient: Found, names: readonly string[]) =>
    patient.isExact ||
    patient.isNext ||
    words.every(([word, bare]) =>
      bareNamesOf(patient).some(
        (name) => name.startsWith(word) || name === bare || (name.startsWith(bare) && names.includes(name)),
      ),
    );
  const names = bareNamesOf(first);
  return isNamed(first, []) && !others.some((other) => isNamed(other, names));
};
