export type VCardProperty = {
  /** As it was written, escapes included. */
  value: string;
  isQuotedPrintable: boolean;
};

/** The properties of a card by their lower-case names, each as often as it occurs. */
export type VCard = ReadonlyMap<string, readonly VCardProperty[]>;

/** "item1.TEL;TYPE=CELL:", with the name and the parameters. A quoted parameter may hold a colon. */
const HEADER = /^(?:[\w-]+\.)?([\w-]+)((?:;(?:"[^"]*"|[^":])*)?):/;
const QUOTED_PRINTABLE = /;(?:(?:ENCODING|TYPE)=)?QUOTED-PRINTABLE(?:;|$)/i;

/** The colon is looked for in so many characters: searching a line of megabytes would exhaust the memory. */
const MAX_HEADER_LENGTH = 2000;
const findHeader = (line: string) => HEADER.exec(line.slice(0, MAX_HEADER_LENGTH));

const readLine = (line: string) => {
  const [header = '', name = '', parameters = ''] = findHeader(line) ?? [];
  return {
    name: name.toLowerCase(),
    value: line.slice(header.length),
    isQuotedPrintable: QUOTED_PRINTABLE.test(parameters),
  };
};

/** Joins folded lines, so that each property has one. Quoted-printable values are folded by a "=" at the line's end. */
const unfold = (card: string) => {
  const lines: string[] = [];
  let current = '';
  let isQuotedPrintable = false;
  let isCut = false;
  for (const line of card.split(/\r\n?|\n/)) {
    if (/^END:VCARD/i.test(line)) break;
    const isNext = !isCut && findHeader(line) !== null;
    if (isNext) {
      lines.push(current);
      current = '';
      isQuotedPrintable = readLine(line).isQuotedPrintable;
    }
    const isFolded = !isCut && /^[ \t]/.test(line);
    if (!isNext && !isCut && !isFolded && line) {
      // Some address books forget to escape the line breaks of a note. Elsewhere such a line makes no sense.
      if (readLine(current).name !== 'note') continue;
      current += '\n';
    }
    isCut = isQuotedPrintable && line.endsWith('=');
    current += line.slice(isFolded ? 1 : 0, isCut ? -1 : undefined);
  }
  return [...lines, current];
};

/** The text of each card, so that a broken one spoils no other. */
export const splitVCards = (text: string) => text.split(/BEGIN:VCARD/i).slice(1);

/** Reads versions 2.1, 3.0 and 4.0 alike, and passes over what makes no sense. */
export const readVCard = (card: string): VCard => {
  const properties = new Map<string, VCardProperty[]>();
  for (const { name, ...property } of unfold(card).map(readLine)) {
    const sameName = properties.get(name);
    if (sameName) sameName.push(property);
    else properties.set(name, [property]);
  }
  return properties;
};
