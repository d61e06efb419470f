/*
 * Cuts a text into pieces that are matches or not, by a substring, by index ranges or by marks
 * within the text, and prepares such pieces for Arabic display. The pieces stay in the order of
 * the text. The two display steps look beyond a single piece, at its neighbours or at the whole
 * text, so they need the full list.
 */
import { keepNumbersInOrder } from '@quorvelane/domain/arabic';

/**
 * The end is the index after the last marked character: [3, 5] marks "de" in "abcdefgh".
 */
export type HighlightRange = readonly [start: number, end: number];
export type HighlightSegment = { text: string; isMatch: boolean };

/**
 * Gives sorted ranges within the text that neither overlap nor touch, so that the cursor in
 * byRanges only moves forward. For a length of 8, [-2, 2] and [1, 99] are cut to [0, 2] and [1, 8]
 * and become [0, 8].
 */
const mergeRanges = (ranges: readonly HighlightRange[], length: number): [number, number][] => {
  const merged: [number, number][] = [];
  for (const [from, to] of [...ranges].sort(([one], [other]) => one - other)) {
    const start = Math.min(Math.max(from, 0), length);
    // A range whose end lies before its start becomes empty here and is then skipped.
    const end = Math.min(Math.max(to, start), length);
    const last = merged.at(-1);
    if (end === start) continue;
    // Touching ranges are joined, too: [3, 5] and [5, 7] make [3, 7]. The larger end counts, since
    // a range can lie wholly within the last one.
    if (last && start <= last[1]) last[1] = Math.max(last[1], end);
    else merged.push([start, end]);
  }
  return merged;
};

const byRanges = (text: string, ranges: readonly HighlightRange[]): HighlightSegment[] => {
  const segments: HighlightSegment[] = [];
  let cursor = 0;
  for (const [start, end] of mergeRanges(ranges, text.length)) {
    if (start > cursor) segments.push({ text: text.slice(cursor, start), isMatch: false });
    segments.push({ text: text.slice(start, end), isMatch: true });
    cursor = end;
  }
  // Without a range the whole text is one piece, even an empty text, so the list is never empty.
  if (cursor < text.length || segments.length === 0) segments.push({ text: text.slice(cursor), isMatch: false });
  return segments;
};

type Options = { string: string; substring?: string; ranges?: readonly HighlightRange[] };

/** Cuts a text where it matches: at given places, else wherever it holds the substring, in capitals or not. */
export const getHighlightSegments = ({ string, substring = '', ranges }: Options): HighlightSegment[] => {
  if (ranges) return byRanges(string, ranges);
  if (!substring) return [{ text: string, isMatch: false }];
  // Because of the capturing group, split keeps the matches, and they stand at the odd indexes:
  // "xABy" gives "x", "AB", "y". Escaping makes "." match only a full stop.
  const literal = new RegExp(`(${substring.replace(/[-/\\^$*+?.()|[\]{}]/g, '\\$&')})`, 'gi');
  return string.split(literal).map((text, index) => ({ text, isMatch: index % 2 === 1 }));
};

/** The pieces of a text in which marks stand around the matches; a mark that is never closed is dropped. */
export const parseMarkedText = (value: string, startMarker: string, endMarker: string): HighlightSegment[] => {
  const segments: HighlightSegment[] = [];
  const add = (text: string, isMatch: boolean) => {
    if (text) segments.push({ text, isMatch });
  };
  let rest = value;
  while (rest) {
    const start = rest.indexOf(startMarker);
    // The search starts behind the start mark, so the two marks may be the same text.
    const end = start < 0 ? -1 : rest.indexOf(endMarker, start + startMarker.length);
    add(start < 0 ? rest : rest.slice(0, start), false);
    if (start < 0) break;
    if (end < 0) {
      add(rest.slice(start + startMarker.length), false);
      break;
    }
    add(rest.slice(start + startMarker.length, end), true);
    rest = rest.slice(end + endMarker.length);
  }
  return segments;
};

/** Keeps phone numbers in their order, also where only a part of one matches. */
export const orderSegments = (segments: readonly HighlightSegment[]): readonly HighlightSegment[] => {
  const plain = segments.map(({ text }) => text).join('');
  const ordered = keepNumbersInOrder(plain);
  if (ordered === plain) return segments;
  let end = 0;
  return segments.map(({ text, isMatch }, index) => {
    const start = end;
    // Finds each character in turn in the ordered text, which may hold added control characters.
    // These go to the piece that follows them, or to the last piece at the very end. It needs
    // every character to be kept in its order: a missing one gives -1 and sends the end back to
    // the start of the text.
    for (const character of text) end = ordered.indexOf(character, end) + character.length;
    return { text: ordered.slice(start, index === segments.length - 1 ? undefined : end), isMatch };
  });
};

const JOINER = '\u200d';

/** The segments with joiners at their borders, so that Arabic letters keep their joined forms. */
export const joinSegments = (segments: readonly HighlightSegment[]): HighlightSegment[] =>
  segments.map(({ text, isMatch }, index) => {
    // The first and last pieces have no neighbour; the empty default then fails the test, so no
    // joiner is added there.
    const joinerBetween = (before = '', after = '') => (/\S$/.test(before) && /^\S/.test(after) ? JOINER : '');
    const start = joinerBetween(segments[index - 1]?.text, text);
    return { text: start + text + joinerBetween(text, segments[index + 1]?.text), isMatch };
  });
