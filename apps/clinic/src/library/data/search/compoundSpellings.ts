import { cleanSearchTerm, normalizeArabic } from '@quorvelane/domain/arabic';

/**
 * The other spellings of names in two parts: half of the people write them in one word, the other half in two.
 *
 *     compoundSpellings('عبدالله') // ['عبد الله']
 *     compoundSpellings('نور الدين') // ['نورالدين']
 */
export const compoundSpellings = (term: string): string[] => {
  const typed = cleanSearchTerm(term)
    .split(' ')
    // A hamza says that a word has no article.
    .map((word) => (/^[أإآ]ل/.test(word) ? word : normalizeArabic(word)))
    .join(' ');
  const apart = typed
    .replace(/(^| )(عبد(?=ال)|ابو(?=[^ ]{2}))/g, '$1$2 ')
    // The last letters may still be missing, since people see results while they type.
    .replace(/([^ ]{2})(الله?|الد(?:ين?)?)(?= |$)/g, '$1 $2');
  const joined = typed
    .replace(/(^| )(عبد(?= ال)|ابو) (?=[^ ])/g, '$1$2')
    .replace(/([^ ]{2}) (?=(?:الله|الدين)(?: |$))/g, '$1');
  return [...new Set([apart, joined])].filter((spelling) => spelling !== typed);
};
