import { Lexer, Tokenizer } from 'marked';

type Cell = { tokens: MarkdownPart[]; header: boolean };

/** A token of marked's lexer. */
export type MarkdownPart = {
  type: string;
  /** The source text. */
  raw: string;
  text?: string;
  tokens?: MarkdownPart[];
  href?: string;
  /** The level of a heading. */
  depth?: number;
  /** `ordered`, `start` and `items` belong to lists. */
  ordered?: boolean;
  start?: number | '';
  items?: (MarkdownPart & { task: boolean; checked?: boolean })[];
  /** `header` and `rows` belong to tables. */
  header?: Cell[];
  rows?: Cell[][];
};

/** Further marks stay text: for each, the lexer may read all that follows, and a pasted log would freeze the page. */
const MOST_EMPHASES = 300;

/** Leaves HTML and definitions of links in the text as they were written, instead of hiding them. */
class MessageTokenizer extends Tokenizer {
  #emphases = 0;

  override emStrong(...args: Parameters<Tokenizer['emStrong']>) {
    if (!/^[*_]/.test(args[0])) return undefined;
    this.#emphases += 1;
    return this.#emphases > MOST_EMPHASES ? undefined : super.emStrong(...args);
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

/** Parses a message. If it is nested too deeply for the lexer, all of it stays text. */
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

/** A message's text without markdown, as screen readers say it. */
export const plainTextOf = (markdown: string): string =>
  readMarkdown(markdown)
    .map(wordsOf)
    .join('')
    .replace(/\s*\n\s*/g, '\n')
    .trim();
