import { fontSizeOf, letterWidthOf, lineHeightOf, widthOfWords } from '#/library/theme/textExtent';

/** The factors by which the user's settings enlarge or shrink texts and spaces. */
export type BlockScale = { text: number; space: number };

/** All that a block would show with enough room. */
export type BlockContent = {
  name: string;
  /** Replaces a patient's full name where that has no room. */
  firstName?: string | null;
  /** Tells the patient from others of the same name. */
  number?: string;
  detail?: string;
  hasTime: boolean;
  /** How many icons stand before the name, such as the checkbox of a task. */
  signs: number;
  /** The state of an appointment: always an icon; where it needs attention, also the words of a badge. */
  state?: { words?: string };
  /** The name of the item's owner, which stands beside their face. */
  owner?: string;
};

/** The size of a block on the screen, in points. */
export type BlockSize = {
  drawnHeight: number;
  drawnWidth: number;
  hasNeighbours: boolean;
  /** Whether other blocks cover what lies below `drawnHeight`. */
  isCovered?: boolean;
  /** The size of the names in the block's column. By itself, each name is as large as it fits. */
  nameSize?: NameSize;
};

const NAME_SIZES = ['sm', 'xs', '2xs'] as const;
export type NameSize = (typeof NAME_SIZES)[number];

/** The widths of a lane from which on its names are that large. */
const NAME_FROM_LANE: Readonly<Record<NameSize, number>> = { sm: 100, xs: 40, '2xs': 0 };

/** One size for all names of a column, by the width of its usual lane. */
export const nameSizeOf = (laneWidth: number): NameSize =>
  NAME_SIZES.find((size) => laneWidth >= NAME_FROM_LANE[size]) ?? '2xs';

/** In a narrow lane, a number gets smaller letters. */
const NUMBER_SIZES = ['xs', '2xs'] as const;

type Lines = 1 | 2 | 3;

/** The parts of a line, in the order in which they are read. */
export type BlockLine = {
  /** The size of the patient's number. */
  number?: (typeof NUMBER_SIZES)[number];
  time?: 'range' | 'start';
  hasDetail?: boolean;
  state?: 'words' | 'sign';
  owner?: 'name' | 'face';
};

/** What a block shows of its content. What doesn't fit is left out whole; only names and services may end in "…". */
export type BlockRoom = {
  /** The padding at both sides, which is smaller in narrow blocks. */
  edges: keyof typeof PADDING;
  /** Whether the lines begin at the top. In a low block they are centred. */
  isHigh: boolean;
  name: NameSize | null;
  lines: Lines;
  isFirstName: boolean;
  hasSigns: boolean;
  besideName: BlockLine;
  below: readonly BlockLine[];
  /** Whether the detail is wider than a line of its own. */
  isDetailCut: boolean;
};

/** The heights from which on a block has room for one line of its name, at a text scale of 1. */
const NAME_FROM_HEIGHT = { sm: 29, xs: 19, '2xs': 12 };
const HIGH_FROM = 40;

/** The border, and the gap between blocks. */
const OUTSIDE = 4;
const PADDING_TOP = 4;
const PADDING = { usual: 20, narrow: 10, tight: 6 };
const USUAL_FROM = 80;
const NARROW_FROM = 56;
const GAP = 4;
const SIGN = 12;
const FACE = 20;
const BADGE_WITHOUT_WORDS = 28;

/** Absorbs rounding errors: heights are compared with sums of fractions that are added up in different orders. */
const ROUNDING = 0.001;

/** Widths in em, down to `SHORTEST_DETAIL`. The digits of a time are all equally wide. */
const START_TIME = 2.6;
const TIME_RANGE = 6.2;
/** Of a name that is cut off, with its "…". */
const SHORTEST_NAME = 1.7;
const SHORTEST_DETAIL = 3.5;
const SPACE = letterWidthOf(' ');
/** Real letters may be this much wider than `letterWidthOf` estimates. */
const WIDER_LETTERS = 1.1;
/** The width in em below which a name that is cut off gets smaller letters. */
const USUAL_LETTERS = 3;

const heightOfName = (size: NameSize, lines: number, { text, space }: BlockScale) =>
  OUTSIDE + PADDING_TOP * space + lines * lineHeightOf(size, text);

/** One line alone may fill its block from edge to edge. */
const nameFromHeight = (size: NameSize, lines: number, scale: BlockScale) =>
  lines === 1 ? NAME_FROM_HEIGHT[size] * scale.text : heightOfName(size, lines, scale);

const WIDE_STEP = 8;
const NARROW_STEP = 2;
const WIDEST_STEP = 400;
const widthSteps = (from: number, to: number, step: number) =>
  Array.from({ length: (to - from) / step }, (_, index) => from + index * step);

/** The heights and widths from which on a block may show more. Between two of them it always shows the same. */
export const blockStepsOf = (scale: BlockScale) => {
  const [text, face] = [lineHeightOf('xs', scale.text), FACE * scale.space];
  /** The heights of up to four lines below the name, in one of which a face may stand. */
  const below = [0, 1, 2, 3, 4].flatMap((lines) => [lines * text, lines * text + Math.max(text, face)]);
  const names = NAME_SIZES.flatMap((size) => [1, 2, 3].map((lines) => heightOfName(size, lines, scale)));
  return {
    heights: [
      HIGH_FROM,
      OUTSIDE + text,
      OUTSIDE + face,
      ...NAME_SIZES.map((size) => nameFromHeight(size, 1, scale)),
      ...names.flatMap((name) => below.map((height) => name + height)),
    ].sort((one, other) => one - other),
    widths: [
      ...widthSteps(NARROW_STEP, USUAL_FROM, NARROW_STEP),
      ...widthSteps(USUAL_FROM, WIDEST_STEP + 1, WIDE_STEP),
    ],
  };
};

type NameRoom = { size: NameSize; lines: Lines; part: 'whole' | 'first' | 'cut'; isFirstName?: boolean };
const WORTH = { whole: 3, first: 2, cut: 1 };
const worthOf = (name: NameRoom | null) => (name ? WORTH[name.part] : 0);

/** The width of each word, in em. */
const measureWords = (words: string) => words.split(' ').map((word) => letterWidthOf(word) * WIDER_LETTERS);

/** How many lines the words fill; infinity where one of them is wider than a line. */
const countLines = (words: readonly number[], width: number) => {
  let [lines, rest] = [0, 0];
  for (const needed of words) {
    if (needed > width) return Number.POSITIVE_INFINITY;
    rest -= SPACE + needed;
    if (rest >= 0) continue;
    lines++;
    rest = width - needed;
  }
  return lines;
};

/**
 * Fits a name into a width. It rather uses smaller letters than to shorten the name, and rather shows the whole first
 * name than one that is cut off anywhere.
 */
const createFitName = (
  { name, firstName }: BlockContent,
  height: number,
  scale: BlockScale,
  nameSize: NameSize | undefined,
  /** The height that is kept free for lines below the name. */
  below = 0,
) => {
  const sizes = nameSize ? NAME_SIZES.slice(NAME_SIZES.indexOf(nameSize)) : NAME_SIZES;
  const allRooms = sizes.flatMap((size) => {
    const needed = (count: number) =>
      below > 0 ? heightOfName(size, count, scale) + below : nameFromHeight(size, count, scale);
    const lines = ([3, 2, 1] as const).find((count) => needed(count) <= height);
    return lines ? [{ size, lines, letter: fontSizeOf(size, scale.text) }] : [];
  });
  const words = measureWords(name);
  const firstWords = firstName && measureWords(firstName);
  const fitIn = (rooms: typeof allRooms, width: number): NameRoom | null => {
    for (const { size, lines, letter } of rooms) {
      const needed = countLines(words, width / letter);
      if (needed <= lines) return { size, lines: needed as Lines, part: 'whole' };
    }
    for (const { size, lines, letter } of firstWords ? rooms : []) {
      const needed = countLines(firstWords || [], width / letter);
      // The last name begins in the next line.
      if (needed < lines) return { size, lines: (needed + 1) as Lines, part: 'first' };
      if (needed === lines) return { size, lines, part: 'first', isFirstName: true };
    }
    // A single first name may reach into the padding: that is better than "…" after two letters.
    const [onlyWord = Number.POSITIVE_INFINITY, another] = firstWords || [];
    const last = rooms.at(-1);
    if (last && !another && onlyWord * last.letter <= width * WIDER_LETTERS) {
      return { size: last.size, lines: 1, part: 'first', isFirstName: true };
    }
    const room = rooms.find(({ size, letter }) => width >= (size === '2xs' ? SHORTEST_NAME : USUAL_LETTERS) * letter);
    return room ? { size: room.size, lines: room.lines, part: 'cut' } : null;
  };
  return (width: number) => {
    const ofColumn = nameSize ? fitIn(allRooms.slice(0, 1), width) : null;
    // Smaller letters than those of the column are still better than a name that is cut off.
    return ofColumn && ofColumn.part !== 'cut' ? ofColumn : fitIn(allRooms, width);
  };
};

type Row = { items: BlockLine; width: number; height: number };

/** Below a name, first comes its number, then the time. */
const placeOf = ({ number, time }: BlockLine) => (number ? 0 : time ? 1 : 2);

/**
 * What a block in a day's column shows. Room goes to the name first, then to state, number, time, owner and service.
 */
export const roomOfBlock = (content: BlockContent, size: BlockSize, scale: BlockScale): BlockRoom => {
  const { drawnWidth, hasNeighbours, isCovered = false, nameSize } = size;
  const height = size.drawnHeight + ROUNDING;
  const { text, space } = scale;
  const edges = drawnWidth >= USUAL_FROM ? 'usual' : drawnWidth >= NARROW_FROM ? 'narrow' : 'tight';
  const width = drawnWidth - OUTSIDE - PADDING[edges] * space;
  const gap = GAP * space;
  const textHeight = lineHeightOf('xs', text);
  const widthOf = (words: string) => widthOfWords(words, 'xs', text) * WIDER_LETTERS;

  let fitName = createFitName(content, height, scale, nameSize);
  let name = fitName(width);
  /** The width that other parts take in the line of the name. */
  let taken = 0;
  const besideName: BlockLine = {};
  const takeBeside = (itsWidth: number) => {
    taken += itsWidth + gap;
    name = fitName(width - taken);
    return besideName;
  };
  const nameBeside = (itsWidth: number) => fitName(width - taken - itsWidth - gap);
  /** Places a part in the line of the name, if the name stays as it is. */
  const placeBeside = (itsWidth: number, itsHeight = textHeight) => {
    const next = nameBeside(itsWidth);
    const isSame = next?.size === name?.size && next?.lines === name?.lines && next?.part === name?.part;
    return isSame && itsWidth <= width - taken && itsHeight + OUTSIDE <= height ? takeBeside(itsWidth) : null;
  };

  const rows: Row[] = [];
  const heightOfRows = () => rows.reduce((sum, row) => sum + row.height, 0);
  /** Places a part in the first line below the name that has room, or in a new one. */
  const placeBelow = (itsWidth: number, itsHeight = textHeight) => {
    if (!name || itsWidth > width) return null;
    const free = height - heightOfName(name.size, name.lines, scale) - heightOfRows();
    const known = rows.find((row) => row.width + itsWidth <= width && itsHeight - row.height <= free);
    if (!known && itsHeight > free) return null;
    const row = known ?? { items: {}, width: 0, height: 0 };
    if (!known) rows.push(row);
    row.width += itsWidth + gap;
    row.height = Math.max(row.height, itsHeight);
    return row.items;
  };

  const signs = content.signs * (SIGN * space + gap) - gap;
  const hasSigns = content.signs > 0 && worthOf(nameBeside(signs)) >= Math.max(1, worthOf(name));
  if (hasSigns) takeBeside(signs);

  if (content.state) {
    const { words } = content.state;
    const badge = words ? BADGE_WITHOUT_WORDS * space + widthOfWords(words, '2xs', text) : Number.POSITIVE_INFINITY;
    const sign = SIGN * space;
    const withWords = placeBeside(badge) ?? placeBelow(badge);
    if (withWords) withWords.state = 'words';
    else {
      // A state that needs attention keeps its icon, if need be at the cost of the patient's last name.
      const least = words ? Math.min(WORTH.first, worthOf(name)) : worthOf(name);
      const line = placeBeside(sign) ?? placeBelow(sign);
      if (line) line.state = 'sign';
      else if (name && worthOf(nameBeside(sign)) >= least) takeBeside(sign).state = 'sign';
    }
  }

  const { number } = content;
  const numberSize = number && NUMBER_SIZES.find((each) => widthOfWords(number, each, text) <= width);
  if (numberSize) {
    const itsWidth = widthOfWords(number, numberSize, text);
    // Never beside a time, with which 2024/17 would read as a date.
    let line = placeBeside(itsWidth) ?? placeBelow(width);
    if (!line) {
      // Others have that name, too: all of it but the first name gives way.
      const former = { name, fitName };
      fitName = createFitName(content, height, scale, nameSize, heightOfRows() + textHeight);
      name = fitName(width - taken);
      line = worthOf(name) >= WORTH.first ? placeBelow(width) : null;
      if (!line) {
        ({ name, fitName } = former);
        if (worthOf(nameBeside(itsWidth)) >= WORTH.first) line = takeBeside(itsWidth);
      }
    }
    if (line) line.number = numberSize;
  }

  if (content.hasTime) {
    const [start, range] = [START_TIME * fontSizeOf('xs', text), TIME_RANGE * fontSizeOf('xs', text)];
    const withRange = hasNeighbours ? null : placeBelow(range);
    const line = withRange ?? placeBelow(start) ?? (besideName.number ? null : placeBeside(start));
    if (line) line.time = withRange ? 'range' : 'start';
  }

  // In a narrow block the face would crowd out the sign of who waits, which matters more.
  const isWaitedFor = content.state?.words !== undefined;
  if (content.owner !== undefined && !(isWaitedFor && edges === 'tight')) {
    const face = FACE * space;
    const isLineTaken = isWaitedFor && edges === 'narrow' && besideName.state !== undefined;
    const withName = placeBeside(face + gap + widthOf(content.owner), face);
    const line = withName ?? (isLineTaken ? null : placeBeside(face, face)) ?? placeBelow(face, face);
    if (line) line.owner = withName ? 'name' : 'face';
  }

  if (content.detail) {
    const whole = widthOf(content.detail);
    const shortest = Math.min(whole, SHORTEST_DETAIL * fontSizeOf('xs', text));
    const line =
      placeBelow(Math.min(whole, Math.max(width, shortest))) ?? placeBelow(shortest) ?? placeBeside(shortest);
    if (line) line.hasDetail = true;
  }

  return {
    edges,
    isHigh: isCovered || height >= HIGH_FROM,
    name: name?.size ?? null,
    lines: name?.lines ?? 1,
    isFirstName: name?.isFirstName ?? false,
    hasSigns,
    besideName,
    below: rows.map(({ items }) => items).sort((one, other) => placeOf(one) - placeOf(other)),
    isDetailCut: widthOf(content.detail ?? '') > width,
  };
};
