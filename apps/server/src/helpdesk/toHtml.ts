import { html, raw } from 'hono/html';

type Block = { tag: 'p' | 'ul' | 'ol'; lines: string[] };

const MARKERS = { ul: /^\s*[-•*]\s+/, ol: /^\s*\d+[.)]\s+/ };

const toBlocks = (text: string): Block[] => {
  const blocks: Block[] = [];
  let last: Block | undefined;
  for (const line of text.trim().split(/\r?\n/)) {
    if (!line.trim()) {
      last = undefined;
      continue;
    }
    const tag = MARKERS.ul.test(line) ? 'ul' : MARKERS.ol.test(line) ? 'ol' : 'p';
    if (last?.tag !== tag) {
      last = { tag, lines: [] };
      blocks.push(last);
    }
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
