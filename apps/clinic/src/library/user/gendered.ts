import type { SpokenGender } from '@quorvelane/domain/spokenGender';

/** Whom a text speaks to; null while that is not known. */
export type ReaderGender = SpokenGender | null;

/** A text for every reader, or one for men and one for women. */
export type GenderedText = string | { masculine: string; feminine: string };

export const gendered = (masculine: string, feminine: string): GenderedText => ({ masculine, feminine });

export const readsFeminine = (gender: ReaderGender) => gender === 'female';

/** Arabic speaks to a man where it doesn't know better. */
export const forReader = (text: GenderedText, gender: ReaderGender) => {
  if (typeof text === 'string') return text;
  return readsFeminine(gender) ? text.feminine : text.masculine;
};

/** All texts of a screen at once. */
export const pickForReader = <Key extends string>(copy: Readonly<Record<Key, GenderedText>>, gender: ReaderGender) =>
  Object.fromEntries(Object.entries<GenderedText>(copy).map(([key, text]) => [key, forReader(text, gender)])) as Record<
    Key,
    string
  >;
