/*
 * Sorts documents by one key and returns a new array. Each document first gets a rank, the lowest
 * coming first: the script group for names, the negated number for the other keys. Names of equal
 * rank go through the locale's collator, and the id settles what is still tied.
 */
import type { ExplorerDocument } from '#/records/documents/ExplorerDocument';
import { memoize } from '#/utils/memoize';

/** In the order of their menu. */
export const SORT_KEYS = ['updated', 'created', 'taken', 'name', 'size'] as const;
export type SortKey = (typeof SORT_KEYS)[number];
export const DEFAULT_SORT_KEY: SortKey = 'created';

type Sortable = Pick<ExplorerDocument, 'id' | 'name' | 'size_bytes' | 'created_at' | 'updated_at' | 'taken_at'>;

/** Cached, since making a collator takes longer than sorting with it. */
const collatorOf = memoize((locale: string) => new Intl.Collator(locale, { numeric: true, sensitivity: 'base' }));

const ARABIC_START = /^[\u0600-\u06ff\u0750-\u077f\u08a0-\u08ff\ufb50-\ufdff\ufe70-\ufeff]/;
const NAMELESS = 2;

/**
 * Missing and unreadable dates become 0. A `NaN` would look like a tie with any other date and
 * make the order inconsistent.
 */
const instantOf = (text: string | null) => Date.parse(text ?? '') || 0;

/** The number by which documents are sorted, the highest first. */
const numberOf: Record<Exclude<SortKey, 'name'>, (document: Sortable) => number> = {
  updated: ({ updated_at }) => instantOf(updated_at),
  created: ({ created_at }) => instantOf(created_at),
  taken: ({ taken_at }) => instantOf(taken_at),
  size: ({ size_bytes }) => size_bytes ?? 0,
};

/** Names in the reader's own script come first, nameless documents last. */
const scriptRank = (name: string, isArabicReader: boolean) => {
  const text = name.trim();
  if (!text) return NAMELESS;
  // Only the first character counts: for an Arabic reader `صورة` gets 0 and `Xray` 1, for others
  // the reverse.
  return ARABIC_START.test(text) === isArabicReader ? 0 : 1;
};

export const sortDocuments = <Document extends Sortable>(
  documents: readonly Document[],
  sortBy: SortKey,
  locale = 'ar',
): Document[] => {
  const isArabicReader = locale.toLowerCase().startsWith('ar');
  // Ranks are worked out once for each document, not again in each comparison.
  const entries = documents.map((document) => {
    const name = document.name ?? '';
    return sortBy === 'name'
      ? { document, name, rank: scriptRank(name, isArabicReader) }
      : { document, name, rank: -(numberOf[sortBy]?.(document) ?? 0) };
  });
  const compareNames = sortBy === 'name' ? collatorOf(locale).compare : () => 0;
  // `||` goes on to the next criterion only where the former one gives 0.
  entries.sort(
    (one, other) =>
      one.rank - other.rank ||
      compareNames(one.name, other.name) ||
      (one.document.id < other.document.id ? -1 : Number(one.document.id > other.document.id)),
  );
  return entries.map(({ document }) => document);
};
