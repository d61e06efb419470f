import { html, raw } from 'hono/html';

type Block = { tag: 'p' | 'ul' | 'ol'; lines: string[] };

const MARKERS = { ul: /^\s*[-•*]\s+/, ol: /^\s*\d+[.)]\s+/ };

/** A list that goes on after something else keeps its numbers as text: in HTML it would begin from one. */
const isStep = (line: string, last: Block | undefined) =>
  MARKERS.ol.test(line) && (last?.tag === 'ol' || Number.parseInt(line, 10) === 1);

const toBlocks = (text: string): Block[] => {
  const blocks: Block[] = [];
  let last: Block | undefined;
  let isApart = false;
  for (const line of text.trim().split(/\r?\n/)) {
    if (!line.trim()) {
      isApart = true;
      continue;
    }
    const tag = MARKERS.ul.test(line) ? 'ul' : isStep(line, last) ? 'ol' : 'p';
    // Steps are often written with space between them.
    if (last?.tag !== tag || (isApart && tag === 'p')) {
      last = { tag, lines: [] };
      blocks.push(last);
    }
    isApart = false;
    last.lines.push(tag === 'p' ? line : line.replace(MARKERS[tag], ''));
  }
  return blocks;
};

/** An address ends before the sentence's own marks. */
const withLinks = (text: string) =>
  text
    .split(/(https?:\/\/[^\s<>"']*[^\s<>"'.,:;!?)،؛؟»])/)
    .map((part, index) => (index % 2 ? html`<a href="${part}">${part}</a>` : part));

/** What was typed as plain text, as the editors of helpdesks send it: paragraphs, lists and links. */
export const toHtml = (text: string): string =>
  toBlocks(text)
    .map(({ tag, lines }) => {
      if (tag === 'p') return html`<p>${lines.map((line, index) => [index ? raw('<br>') : '', withLinks(line)])}</p>`;
      const items = lines.map((line) => html`<li>${withLinks(line)}</li>`);
      return tag === 'ul' ? html`<ul>${items}</ul>` : html`<ol>${items}</ol>`;
    })
    .join('');
