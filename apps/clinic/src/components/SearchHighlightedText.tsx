import { findArabicTolerantMatches } from '@quorvelane/domain/arabic';
import type { ComponentType, ReactNode } from 'react';
import type { TextProps } from 'react-native';
import { FTS_HIGHLIGHT_END, FTS_HIGHLIGHT_START } from '../library/data/search/searchTables';
import { Text } from './Text';

type Piece = { text: string; isMatch: boolean };

/** The pieces of a text whose matches the search has marked. */
const splitMarked = (marked: string): Piece[] =>
  marked.split(FTS_HIGHLIGHT_START).flatMap((part, index) => {
    if (index === 0) return [{ text: part, isMatch: false }];
    const [match = '', rest = ''] = part.split(FTS_HIGHLIGHT_END);
    return [
      { text: match, isMatch: true },
      { text: rest, isMatch: false },
    ];
  });

const splitByTerm = (text: string, term: string): Piece[] => {
  let position = 0;
  const pieces = findArabicTolerantMatches(text, term).flatMap(([start, end]) => {
    const before = { text: text.slice(position, start), isMatch: false };
    position = end;
    return [before, { text: text.slice(start, end), isMatch: true }];
  });
  return [...pieces, { text: text.slice(position), isMatch: false }];
};

type Props = TextProps & {
  text?: string | null;
  /** A text with its matches already marked by the search; it wins over `text`. */
  preHighlighted?: string;
  searchTerm?: string;
  textComponent?: ComponentType<TextProps & { children?: ReactNode }>;
};

/** A text with what was searched for marked in it, however either was spelled. */
export function SearchHighlightedText({
  text,
  preHighlighted,
  searchTerm = '',
  textComponent: Component = Text,
  ...props
}: Props) {
  const pieces =
    preHighlighted !== undefined ? splitMarked(preHighlighted) : splitByTerm(text ?? '', searchTerm.trim());
  const shown = pieces.filter((piece) => piece.text);
  return (
    <Component {...props}>
      {shown.map((piece, index) =>
        piece.isMatch ? (
          // biome-ignore lint/suspicious/noArrayIndexKey: the pieces of one text have no other identity
          <Text key={index} className="bg-tertiary-100 font-semibold text-tertiary-900">
            {piece.text}
          </Text>
        ) : (
          piece.text
        ),
      )}
    </Component>
  );
}
