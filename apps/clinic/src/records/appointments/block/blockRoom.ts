import { fontSizeOf, lineHeightOf, widthOfWords } from '#/library/theme/textExtent';
import { blockDensity, showsCornerDecorations } from './blockDensity';

/** By how much texts and spaces are drawn larger or smaller than their tables say. */
export type BlockScale = { text: number; space: number };

/** What a block has to say. */
export type BlockContent = {
  name: string;
  detail?: string;
  /** Before the name, as the box of a task. */
  signs: number;
  /** The words of its badge. */
  status?: string;
  /** Who waits is told by a sign where the badge has no room. */
  isWaiting: boolean;
  hasFace: boolean;
};

/** As it is drawn, in points. */
export type BlockSize = {
  minutes: number;
  drawnHeight: number;
  drawnWidth: number;
  hasNeighbours: boolean;
  /** Others lie over it, below that height. */
  isCovered?: boolean;
};

type NameSize = '2xs' | 'xs' | 'sm';

/** What of it is shown. Whatever has no room is left out whole; only names and services may end in "…". */
export type BlockRoom = {
  isBar: boolean;
  isNarrow: boolean;
  /** Its lines begin at the top. */
  isHigh: boolean;
  name: NameSize | null;
  lines: 1 | 2;
  hasSigns: boolean;
  hasWaitingSign: boolean;
  detail: 'beside' | 'below' | null;
  time: 'range' | 'start' | null;
  /** Beside the name, or under everything. */
  corner: { holds: 'status' | 'face'; place: 'top' | 'bottom' } | null;
};

/** From these heights on, in texts as large as their table says. */
const NAME_FROM_HEIGHT = { sm: 29, xs: 19, '2xs': 12 };
const DETAIL_FROM_HEIGHT = 50;
const TIME_FROM_HEIGHT = 72;
/** Where the edges take less of what little there is. */
const NARROW_BELOW = 80;

/** The border, and what parts a block from others. */
const OUTSIDE = 4;
const PADDING = { top: 4, usual: 20, narrow: 10 };
const GAP = 6;
const SIGN = 12;
const FACE = 20;
const BADGE_WITHOUT_WORDS = 28;

/** Widths in the size of the text; the digits of a time are all equally wide. */
const START_TIME = 2.6;
const TIME_RANGE = 6.2;
/** Of a name, with its "…". */
const SHORTEST_NAME = 1.7;
const SHORTEST_DETAIL = 3.5;
const NAME_BESIDE_BADGE = 4;
/** What the letters of a name may need beyond what is reckoned. */
const WIDER_LETTERS = 1.1;
/** In less, the letters of a name are smaller than its height allows. */
const USUAL_LETTERS = 3;

/** Lines below each other, from the name down. */
type Stack = { lines: 1 | 2; hasDetail: boolean; hasTime: boolean };

/** The fullest first. A whole name is worth more than what stands under it. */
const STACKS: readonly Stack[] = ([2, 1] as const).flatMap((lines) =>
  [true, false].flatMap((hasDetail) => [true, false].map((hasTime) => ({ lines, hasDetail, hasTime }))),
);
const NAME_ALONE: Stack = { lines: 1, hasDetail: false, hasTime: false };

const heightOfStack = ({ lines, hasDetail, hasTime }: Stack, nameSize: NameSize, { text, space }: BlockScale) =>
  Math.max(
    hasDetail ? DETAIL_FROM_HEIGHT : 0,
    hasTime ? TIME_FROM_HEIGHT : 0,
    OUTSIDE +
      PADDING.top * space +
      lines * lineHeightOf(nameSize, text) +
      (Number(hasDetail) + Number(hasTime)) * lineHeightOf('xs', text),
  );

/** Of what stands under all lines. */
const cornerHeight = ({ space }: BlockScale) => (FACE + GAP) * space;

const WIDTH_STEP = 8;
const WIDEST_STEP = 400;

/** From which heights and widths a block may show more than before. */
export const blockStepsOf = (scale: BlockScale) => ({
  heights: [
    ...[8, 18, 28, 40, DETAIL_FROM_HEIGHT],
    ...Object.values(NAME_FROM_HEIGHT).map((height) => height * scale.text),
    ...STACKS.flatMap((stack) =>
      (['sm', 'xs', '2xs'] as const).flatMap((nameSize) => {
        const height = heightOfStack(stack, nameSize, scale);
        return [height, height + cornerHeight(scale)];
      }),
    ),
  ].sort((one, other) => one - other),
  widths: Array.from({ length: WIDEST_STEP / WIDTH_STEP }, (_, index) => (index + 1) * WIDTH_STEP),
});

const nameSizeOf = (height: number, width: number, { text }: BlockScale): NameSize | null => {
  const size = (['sm', 'xs', '2xs'] as const).find((one) => height >= NAME_FROM_HEIGHT[one] * text) ?? null;
  return size === 'sm' && width < USUAL_LETTERS * fontSizeOf('sm', text) ? 'xs' : size;
};

/** What a block in a day's column shows. */
export const roomOfBlock = (content: BlockContent, size: BlockSize, scale: BlockScale): BlockRoom => {
  const { minutes, drawnHeight, drawnWidth, hasNeighbours, isCovered = false } = size;
  const { text, space } = scale;
  const density = blockDensity(minutes, drawnHeight);
  const isNarrow = drawnWidth < NARROW_BELOW;
  const width = drawnWidth - OUTSIDE - (isNarrow ? PADDING.narrow : PADDING.usual) * space;

  // It stands a little over the padding, which makes up for the gap before it.
  const cornerWidth = {
    status: BADGE_WITHOUT_WORDS * space + widthOfWords(content.status ?? '', '2xs', text),
    face: FACE * space,
  };
  const canBeTop = (holds: keyof typeof cornerWidth) =>
    showsCornerDecorations(density, drawnHeight) &&
    width - cornerWidth[holds] >= NAME_BESIDE_BADGE * fontSizeOf('sm', text);
  const hasBadge = content.status && (!content.isWaiting || canBeTop('status'));
  const holds = hasBadge ? 'status' : content.hasFace ? 'face' : null;
  const isTop = holds && canBeTop(holds);

  const hasWaitingSign = content.isWaiting && !hasBadge && density !== 'bar';
  const signWidth = (SIGN + GAP) * space;
  const nameAndSigns = width - (isTop ? cornerWidth[holds] : 0) - (hasWaitingSign ? signWidth : 0);
  const nameSize = nameSizeOf(drawnHeight, nameAndSigns, scale);
  const shortest = SHORTEST_NAME * fontSizeOf(nameSize ?? 'xs', text);
  const hasSigns = content.signs > 0 && nameAndSigns - content.signs * signWidth >= shortest;
  const nameWidth = nameAndSigns - (hasSigns ? content.signs * signWidth : 0);
  const restOfLine = nameWidth - widthOfWords(content.name, nameSize ?? 'xs', text) * WIDER_LETTERS;

  const canHave = {
    lines: restOfLine < 0 ? 2 : 1,
    detail: Boolean(content.detail) && width >= SHORTEST_DETAIL * fontSizeOf('xs', text),
    time: density === 'full' && width >= START_TIME * fontSizeOf('xs', text),
  };
  const stack =
    STACKS.find(
      (one) =>
        one.lines <= canHave.lines &&
        one.hasDetail <= canHave.detail &&
        one.hasTime <= canHave.time &&
        heightOfStack(one, nameSize ?? 'xs', scale) <= drawnHeight,
    ) ?? NAME_ALONE;
  const isBeside =
    canHave.detail &&
    !stack.hasDetail &&
    (nameSize === 'sm' || nameSize === 'xs') &&
    restOfLine - GAP * space >=
      Math.min(widthOfWords(content.detail ?? '', 'xs', text), SHORTEST_DETAIL * fontSizeOf('xs', text));
  const isBottom =
    holds &&
    !isCovered &&
    width >= cornerWidth[holds] &&
    drawnHeight >= heightOfStack(stack, nameSize ?? 'xs', scale) + cornerHeight(scale);
  const isRange = !hasNeighbours && width >= TIME_RANGE * fontSizeOf('xs', text);
  return {
    isBar: density === 'bar',
    isNarrow,
    isHigh: isCovered || drawnHeight >= DETAIL_FROM_HEIGHT,
    name: nameWidth >= shortest ? nameSize : null,
    lines: stack.lines,
    hasSigns,
    hasWaitingSign,
    detail: stack.hasDetail ? 'below' : isBeside ? 'beside' : null,
    time: stack.hasTime ? (isRange ? 'range' : 'start') : null,
    corner: holds && (isTop || isBottom) ? { holds, place: isTop ? 'top' : 'bottom' } : null,
  };
};
