import { cleanSearchTerm } from '@quorvelane/domain/arabic';

/** The words of a search box, each of which has to be found. */
export const searchWords = (typed: string | null | undefined) =>
  cleanSearchTerm(typed ?? '')
    .split(' ')
    .filter(Boolean);
