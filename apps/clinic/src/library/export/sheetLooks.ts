import { keepNumbersInOrder } from '@quorvelane/domain/arabic';

export const MAIN = 'xmlns="http://schemas.openxmlformats.org/spreadsheetml/2006/main"';

/** Characters that XML can't hold: control characters and unpaired surrogates. */
const UNWRITABLE = /[^\P{Cc}\t\n\r]|[\p{Cs}\ufffe\uffff]/gu;
const ENTITIES: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' };

export const escapeXml = (text: string) =>
  text.replaceAll(UNWRITABLE, '').replaceAll(/[&<>"]/g, (character) => ENTITIES[character] ?? character);

const FIRST_OWN_FORMAT = 164;

const ARABIC = /\p{Script=Arabic}/u;

/** Keeps the numbers in Arabic texts in order. A cell with just a number stays as it is, so that it can be copied. */
export const keepArabicInOrder = (text: string) => (ARABIC.test(text) ? keepNumbersInOrder(text) : text);

const SIZE = 11;
const TITLE_SIZE = 14;
export const LINE_HEIGHT = 15;
export const TITLE_HEIGHT = 20;
/** Excel calls a file with a taller row damaged. */
export const MAX_HEIGHT = 409;
/** The width of an Arabic letter, in digits, as columns are measured. */
const ARABIC_WIDTH = 0.8;
/** Lines wrap between words, so they aren't full: a text needs this much more room. */
const LINE_END = 1.1;

export const countLines = (text: string, columnWidth: number) =>
  text.split('\n').reduce((count, line) => {
    const width = line.length * (ARABIC.test(line) ? ARABIC_WIDTH : 1);
    return count + (width <= columnWidth ? 1 : Math.ceil((width * LINE_END) / columnWidth));
  }, 0);

/** Indexes of the cells' styles in `stylesOf`. Those of numbers follow, one for each format. */
const LOOKS = { plain: 0, text: 1, leftToRight: 2, title: 3, heading: 4 } as const;
export type Look = 'text' | 'title' | 'heading';

/** Texts without Arabic letters are written from left to right: so the plus of a phone number stands on its left. */
export const textStyleOf = (text: string, look: Look) =>
  LOOKS[look === 'text' && !ARABIC.test(text) ? 'leftToRight' : look];
/** The style of a number, by the index of its format among those that `stylesOf` is given. */
export const numberStyleOf = (place: number) => Object.keys(LOOKS).length + place;

export const stylesOf = (formats: readonly string[]) => {
  const numberFormats = formats.map(
    (format, index) => `<numFmt numFmtId="${FIRST_OWN_FORMAT + index}" formatCode="${escapeXml(format)}"/>`,
  );
  const font = (size: number, isBold: boolean) =>
    `<font>${isBold ? '<b/>' : ''}<sz val="${size}"/><name val="Calibri"/></font>`;
  // All cells are aligned to the right, so that headings stand above what their columns hold.
  const look = (attributes: string, alignment: string) =>
    `<xf ${attributes} applyAlignment="1"><alignment horizontal="right" vertical="top" ${alignment}/></xf>`;
  const rightToLeft = 'wrapText="1" readingOrder="2"';
  const looks = [
    '<xf/>',
    look('', rightToLeft),
    look('', 'wrapText="1" readingOrder="1"'),
    look('fontId="1" applyFont="1"', rightToLeft),
    look('fontId="2" applyFont="1" borderId="1" applyBorder="1"', rightToLeft),
    ...formats.map((_, index) =>
      look(`numFmtId="${index === 0 ? 0 : FIRST_OWN_FORMAT + index}" applyNumberFormat="1"`, ''),
    ),
  ];
  return `<styleSheet ${MAIN}><numFmts count="${formats.length}">${numberFormats.join('')}</numFmts><fonts count="3">${font(SIZE, false)}${font(TITLE_SIZE, true)}${font(SIZE, true)}</fonts><fills count="2"><fill><patternFill patternType="none"/></fill><fill><patternFill patternType="gray125"/></fill></fills><borders count="2"><border/><border><left/><right/><top/><bottom style="thin"/></border></borders><cellStyleXfs count="1"><xf/></cellStyleXfs><cellXfs count="${looks.length}">${looks.join('')}</cellXfs><cellStyles count="1"><cellStyle name="Normal" xfId="0" builtinId="0"/></cellStyles></styleSheet>`;
};
