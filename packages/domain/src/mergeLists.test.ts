/*
 * Merges short strings letter by letter, each letter standing for one entry of a list.
 */
import { expect, it } from 'vitest';
import { mergeTexts } from './mergeLists.ts';

// In the fifth case "cab" has moved entries, so its order counts, and "t" follows its neighbour
// "c": "ctab".
it.each([
  ['keeps what both have added, each where it was put', 'abc', 'abcm', 'abct', 'abctm'],
  ['keeps what both have added in the middle', 'ab', 'amb', 'atb', 'atmb'],
  ['keeps what was added at the top', 'ab', 'mab', 'abt', 'mabt'],
  ['removes what either has removed', 'abcd', 'acd', 'abd', 'ad'],
  ['takes my order only where I have changed it', 'abc', 'cab', 'abct', 'ctab'],
  ['takes their order otherwise', 'abc', 'abm', 'bac', 'bma'],
  ['keeps a list that both have begun', '', 'm', 't', 'tm'],
])('%s', (_, before, mine, theirs, merged) => {
  expect(mergeTexts({ before: [...before], mine: [...mine], theirs: [...theirs] }).join('')).toBe(merged);
});
