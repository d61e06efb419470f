import { findArabicTolerantMatches } from '@quorvelane/domain/arabic';
import type { ComponentType } from 'react';
import { Text as PlainText, type TextProps } from 'react-native';
import { FTS_HIGHLIGHT_END, FTS_HIGHLIGHT_START } from '../library/data/search/searchTables';
import {
  getHighlightSegments,
  type HighlightRange,
  type HighlightSegment,
  joinSegments,
  orderSegments,
  parseMarkedText,
} from '../utils/highlightSegments';
import { mergeClasses } from '../utils/mergeClasses';
import { keepNumbersWhole } from './plain/keepNumbersWhole';
import { Text } from './Text';

const emphases = {
  background: 'bg-tertiary-100 font-semibold text-tertiary-900',
  bold: 'font-semibold',
  underline: 'underline',
};

type Look = Omit<TextProps, 'children'> & {
  mode?: keyof typeof emphases;
  highlightedSubstringsColorClassName?: string;
  textComponent?: ComponentType<TextProps>;
};

function Segments({
  segments,
  mode = 'background',
  highlightedSubstringsColorClassName,
  textComponent: Part = Text,
  ...props
}: Look & { segments: readonly HighlightSegment[] }) {
  return (
    <Part {...props}>
      {joinSegments(orderSegments(segments)).map(({ text, isMatch }, index) =>
        isMatch ? (
          // `PlainText` has no font size of its own, so that the match keeps that of the text around it.
          // biome-ignore lint/suspicious/noArrayIndexKey: the pieces of one text have no other identity
          <PlainText key={index} className={mergeClasses(emphases[mode], highlightedSubstringsColorClassName)}>
            {text}
          </PlainText>
        ) : (
          keepNumbersWhole(text)
        ),
      )}
    </Part>
  );
}

/** Marks parts of a text: the matches of `substring`, or the given `ranges`. */
export const HighlightedSubstrings = ({
  string,
  substring,
  ranges,
  ...look
}: Look & { string: string | null | undefined; substring?: string; ranges?: readonly HighlightRange[] }) =>
  string == null ? null : <Segments segments={getHighlightSegments({ string, substring, ranges })} {...look} />;

/** A text in which the full-text search has put markers around the matches. */
export const PreHighlightedText = ({
  value,
  startMarker = FTS_HIGHLIGHT_START,
  endMarker = FTS_HIGHLIGHT_END,
  ...look
}: Look & { value: string; startMarker?: string; endMarker?: string }) =>
  value ? <Segments segments={parseMarkedText(value, startMarker, endMarker)} {...look} /> : null;

type SearchedProps = Look & {
  text?: string | null;
  /** A text with its matches already marked by the search; it wins over `text`. */
  preHighlighted?: string;
  searchTerm?: string;
};

/** Marks the search term in a text, also where its Arabic is spelled differently. */
export const SearchHighlightedText = ({ text, preHighlighted, searchTerm = '', ...look }: SearchedProps) =>
  preHighlighted === undefined ? (
    <HighlightedSubstrings
      string={text ?? ''}
      ranges={findArabicTolerantMatches(text ?? '', searchTerm.trim())}
      {...look}
    />
  ) : (
    <PreHighlightedText value={preHighlighted} {...look} />
  );
