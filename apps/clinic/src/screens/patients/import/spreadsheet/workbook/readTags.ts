/** With the text that follows; no prefix, as in "x:row". It takes no longer for what only looks like a tag. */
const TAG = /<(\/?)(?:[\w.-]+:)?([\w.-]+)(?=[\s/>])([^<>"']*(?:(?:"[^"<]*"|'[^'<]*')[^<>"']*)*)>([^<]*)/g;

type OnTag = (name: string, attributes: string, text: string, isEnd: boolean) => void;

/** Reads XML that comes in pieces, and hands over each tag with the text behind it; the last one is left out. */
export const readTags = (onTag: OnTag) => {
  let waiting = '';
  return (piece: string) => {
    const end = piece.lastIndexOf('<');
    if (end < 0) {
      waiting += piece;
      return;
    }
    const whole = waiting + piece.slice(0, end);
    waiting = piece.slice(end);
    for (const [, slash, name = '', attributes = '', text = ''] of whole.matchAll(TAG))
      onTag(name, attributes, attributes.endsWith('/') ? '' : text, slash !== '');
  };
};

const ENTITIES: Readonly<Record<string, string>> = { amp: '&', lt: '<', gt: '>', quot: '"', apos: "'" };

const characterOf = (code: number) => (code <= 0x10ffff ? String.fromCodePoint(code) : '');

export const decodeXml = (text: string) =>
  text.includes('&')
    ? text.replace(/&(?:#x([\da-f]+)|#(\d+)|(\w+));/gi, (whole, hex, decimal, name) => {
        if (name) return ENTITIES[name] ?? whole;
        return characterOf(hex ? Number.parseInt(hex, 16) : Number(decimal));
      })
    : text;

/** Finds an attribute by its name without prefix, in capitals or not. */
export const attributeReader = (name: string) => {
  const pattern = new RegExp(`(?:^|[\\s:])${name}\\s*=\\s*(?:"([^"]*)"|'([^']*)')`, 'i');
  return (attributes: string) => {
    const found = pattern.exec(attributes);
    return found ? decodeXml(found[1] ?? found[2] ?? '') : undefined;
  };
};
