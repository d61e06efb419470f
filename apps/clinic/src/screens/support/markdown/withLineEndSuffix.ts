/** Code fences, rows of tables, and lines of marks alone, such as horizontal rules. */
const MARKUP = /^\s*(?:```|~~~|\||[-*_=][-*_=\s]*$)/;

/** Adds something to the end of every line of a markdown text, but not where it would change what the line means. */
export const withLineEndSuffix = (text: string, suffix: string): string => {
  if (suffix === '') return text;
  return text
    .split('\n')
    .map((line) => {
      const words = line.trimEnd();
      return words === '' || MARKUP.test(words) ? line : words + suffix;
    })
    .join('\n');
};
