/*
 * The support's editor sends HTML, and the chat shows markdown. This is no HTML parser: each step replaces one kind of
 * markup in the result of the step before. Unknown elements lose their tags and keep their text.
 */

const NAMED_ENTITIES = new Map([
  ['amp', '&'],
  ['lt', '<'],
  ['gt', '>'],
  ['quot', '"'],
  ['apos', "'"],
  ['nbsp', ' '],
]);
/**
 * The end of Unicode; `String.fromCodePoint` throws for anything above it.
 */
const LAST_CODE_POINT = 0x10ffff;

/**
 * Decodes in a single pass, so `&amp;lt;` becomes `&lt;` and not `<`. Unknown names and numbers
 * out of range stay as written.
 */
const decodeEntities = (text: string) =>
  text.replace(/&(?:#x([0-9a-f]+)|#(\d+)|([a-z]+));/gi, (entity, hex, decimal, name) => {
    if (name) return NAMED_ENTITIES.get(name.toLowerCase()) ?? entity;
    const code = hex ? Number.parseInt(hex, 16) : Number(decimal);
    return code >= 1 && code <= LAST_CODE_POINT ? String.fromCodePoint(code) : entity;
  });

const removeTags = (text: string) => text.replace(/<[^>]*>/g, '');

/**
 * Finds only quoted values; a missing or unquoted one gives an empty string.
 */
const attribute = (tag: string, name: string) => {
  const [, double, single] = new RegExp(`\\b${name}\\s*=\\s*(?:"([^"]*)"|'([^']*)')`, 'i').exec(tag) ?? [];
  return decodeEntities(double ?? single ?? '');
};

/**
 * Spaces and parentheses could end a markdown target early, so they are percent-encoded: `(` has
 * the code 0x28 and becomes `%28`.
 */
const escapeTarget = (target: string) =>
  target
    .trim()
    .replace(/[\s()]/g, (character) => `%${character.charCodeAt(0).toString(16).toUpperCase().padStart(2, '0')}`);

type Replace = (content: string, openingTag: string, name: string) => string;

/** `names` is a pattern. `isWholeName` keeps it from matching longer names, such as `<base>` for `b`. */
const replaceElements = (html: string, names: string, replace: Replace, isWholeName = false) =>
  html.replace(
    new RegExp(
      `(<(${names})${isWholeName ? '\\b' : ''}[^>]*>)([\\s\\S]*?)</\\2${isWholeName ? '\\b' : ''}[^>]*>`,
      'gi',
    ),
    (_, openingTag, name, content) => replace(content, openingTag, name),
  );

const listOf =
  (marker: (number: number) => string): Replace =>
  (content) => {
    // Counts anew for each list, so a second `<ol>` starts at 1 again.
    let count = 0;
    const items = replaceElements(content, 'li', (item) => {
      count += 1;
      return `${marker(count)} ${item.trim()}\n`;
    });
    return `\n\n${items}\n`;
  };

/**
 * Markdown doesn't accept a space just inside the signs, so the content is trimmed. Blank content
 * gives nothing, as bare signs would show up as text.
 */
const mark =
  (sign: string): Replace =>
  (content) =>
    content.trim() && `${sign}${content.trim()}${sign}`;

/**
 * Paragraph tags become line breaks before the lines are prefixed: two paragraphs give `> a`, `> `
 * and `> b`. The space after the middle sign is removed at the end of `htmlToMarkdown`.
 */
const quote: Replace = (content) => {
  const lines = content
    .replace(/<\/?p[^>]*>/gi, '\n')
    .trim()
    .split('\n');
  return `\n\n${lines.map((line) => `> ${line}`).join('\n')}\n\n`;
};

const link: Replace = (content, openingTag) => {
  const target = attribute(openingTag, 'href');
  // Formatting inside a link is dropped. A link without text shows its target instead, and one
  // without a target keeps only its text.
  const text = removeTags(content).trim();
  return target ? `[${text || target}](${escapeTarget(target)})` : text;
};

const image = (tag: string) => {
  const source = attribute(tag, 'src');
  return source && `![${attribute(tag, 'alt')}](${escapeTarget(source)})`;
};

/**
 * The order matters: lists and headings must already be separate lines when `quote` prefixes each
 * line.
 */
const elements: readonly (readonly [names: string, replace: Replace, isWholeName?: boolean])[] = [
  ['ol', listOf((number) => `${number}.`)],
  ['ul', listOf(() => '-')],
  ['h[1-6]', (content, _, name) => `\n\n${'#'.repeat(Number(name[1]))} ${content.trim()}\n\n`],
  ['blockquote', quote],
  ['a', link, true],
];
/**
 * These come after the links, which remove the tags in their text and so leave no signs there.
 */
const inlineElements: typeof elements = [
  ['strong|b', mark('**'), true],
  ['em|i', mark('*'), true],
  ['s|del|strike', mark('~~'), true],
  ['code', (content) => `\`${content}\``, true],
];

const replaceAll = (html: string, rules: typeof elements) =>
  rules.reduce((text, [names, replace, isWholeName]) => replaceElements(text, names, replace, isWholeName), html);

export const htmlToMarkdown = (html: string): string => {
  const blocks: string[] = [];
  // Code is finished here and replaced by its index between null characters, so that the later
  // steps don't take its content for markup.
  const setAside: Replace = (content) => {
    const code = decodeEntities(removeTags(content)).replace(/\n+$/, '');
    blocks.push(`\n\n\`\`\`\n${code}\n\`\`\`\n\n`);
    return `\0${blocks.length - 1}\0`;
  };
  const withoutBlocks = replaceElements(html.replace(/\r\n?/g, '\n'), 'pre', setAside);
  // Images follow the links, because `link` would otherwise carry their markdown into its text.
  const withImages = replaceAll(withoutBlocks, elements).replace(/<img\b[^>]*>/gi, image);
  const withBreaks = replaceAll(withImages, inlineElements)
    .replace(/<br\s*\/?\s*>/gi, '  \n')
    .replace(/<\/p>\s*<p[^>]*>/gi, '\n\n')
    .replace(/<\/?(?:p|div)[^>]*>/gi, '\n\n');
  // Tags go before entities are decoded; in the other order a written `&lt;b&gt;` would turn into
  // a tag and vanish. The code blocks return after both, so they aren't decoded twice. Two or more
  // spaces at a line's end are a markdown line break and shrink to two, while a single one is
  // dropped.
  return decodeEntities(removeTags(withBreaks))
    .replace(/\0(\d+)\0/g, (_, index) => blocks[Number(index)] ?? '')
    .replace(/[ \t]+$/gm, (spaces) => (spaces.startsWith('  ') ? '  ' : ''))
    .replace(/\n{3,}/g, '\n\n')
    .trim();
};
