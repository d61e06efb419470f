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

/** Reads no HTML, and takes nothing away: what somebody wrote in angle brackets is text, as all the rest. */
class MessageTokenizer extends Tokenizer {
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
