import { Lexer, Tokenizer } from 'marked';

type Cell = { tokens: MarkdownPart[]; header: boolean };

/** A part of a message, as the lexer names it. */
export type MarkdownPart = {
  type: string;
  /** As it was written. */
  raw: string;
  text?: string;
  tokens?: MarkdownPart[];
  href?: string;
  /** Of a heading. */
  depth?: number;
  /** Of a list. */
  ordered?: boolean;
  start?: number | '';
  items?: (MarkdownPart & { task: boolean; checked?: boolean })[];
  /** Of a table. */
  header?: Cell[];
  rows?: Cell[][];
};

/** For each mark, the lexer may read all that follows: a pasted log would stop the page for seconds. */
const MOST_EMPHASES = 300;

/** Reads no HTML, and takes nothing away: what somebody wrote in angle brackets is text, as all the rest. */
class MessageTokenizer extends Tokenizer {
  #emphases = 0;

  override emStrong(...given: Parameters<Tokenizer['emStrong']>) {
    if (!/^[*_]/.test(given[0])) return undefined;
    this.#emphases += 1;
    return this.#emphases > MOST_EMPHASES ? undefined : super.emStrong(...given);
  }
  override html() {
    return undefined;
  }
  override tag() {
    return undefined;
  }
  override def() {
    return undefined;
  }
}

/** A text that is nested beyond all measure stays as it was written. */
export const readMarkdown = (markdown: string): MarkdownPart[] => {
  try {
    return new Lexer({ gfm: true, breaks: true, tokenizer: new MessageTokenizer() }).lex(markdown) as MarkdownPart[];
  } catch {
    return [{ type: 'text', raw: markdown, text: markdown }];
  }
};

const BLOCKS = new Set(['paragraph', 'heading', 'list_item', 'code', 'br']);
const UNSPOKEN = new Set(['space', 'hr', 'checkbox', 'br']);

const wordsOf = ({ type, items, header, rows, tokens, text, raw }: MarkdownPart): string => {
  const cells = header && rows && [header, ...rows].flat().map((cell) => `${cell.tokens.map(wordsOf).join('')}\n`);
  const parts = items ?? tokens;
  const words = cells?.join('') ?? parts?.map(wordsOf).join('') ?? (UNSPOKEN.has(type) ? '' : (text ?? raw));
  return BLOCKS.has(type) ? `${words}\n` : words;
};

/** A message without its marks, as it is read aloud. */
export const plainTextOf = (markdown: string): string =>
  readMarkdown(markdown)
    .map(wordsOf)
    .join('')
    .replace(/\s*\n\s*/g, '\n')
    .trim();
