/**
 * Turns stored form documents into plain text, one line per question. A value is parsed if it is a
 * string, its nested items are flattened, and each item becomes a line or is dropped. Malformed
 * input leads to fewer lines or an empty text, not to an error.
 */
type Item = { text?: unknown; answer?: unknown; item?: unknown };

/**
 * Text that isn't valid JSON becomes null, which `itemsOf` then treats as having no items.
 */
const readJson = (value: unknown): unknown => {
  if (typeof value !== 'string') return value;
  try {
    return JSON.parse(value);
  } catch {
    return null;
  }
};

const itemsOf = (holder: unknown): Item[] => {
  const items = holder && typeof holder === 'object' ? (holder as Item).item : undefined;
  return Array.isArray(items) ? items.filter((item): item is Item => Boolean(item) && typeof item === 'object') : [];
};

/** Formats the value of an answer; a text may be a date. */
type Say = (value: string | number) => string;

/**
 * Only the first property of an answer counts, whatever its name. Booleans are tested by type, so
 * false gives a word and isn't lost; for objects `display` is preferred to `code`.
 */
const answerText = (answer: unknown, say: Say): string | undefined => {
  const [value] = answer && typeof answer === 'object' ? Object.values(answer) : [];
  if (typeof value === 'boolean') return value ? 'نعم' : 'لا';
  if (typeof value === 'string' || typeof value === 'number') return say(value);
  const { display, code } = (value ?? {}) as { display?: unknown; code?: unknown };
  return typeof display === 'string' ? display : typeof code === 'string' ? code : undefined;
};

const lineOf = ({ text, answer }: Item, say: Say): string | undefined => {
  const answers = Array.isArray(answer) ? answer.flatMap((one) => answerText(one, say) ?? []) : [];
  const question = typeof text === 'string' ? text.trim() : '';
  // Unanswered questions and mere headings are left out, but their nested items still get their
  // own lines.
  if (answers.length === 0) return undefined;
  return question ? `${question}: ${answers.join('، ')}` : answers.join('، ');
};

/**
 * Puts each item before its nested ones, so lines follow the order of the form.
 */
const flatten = (holder: unknown): Item[] => itemsOf(holder).flatMap((item) => [item, ...flatten(item)]);

/** The questions of a form template, one per line. */
export const questionsText = (value: unknown): string =>
  flatten(readJson(value))
    .flatMap(({ text }) => (typeof text === 'string' && text.trim()) || [])
    .join('\n');

/** The answered questions of a form with their answers, one per line. */
export const answersText = (value: unknown, say: Say): string =>
  flatten(readJson(value))
    .flatMap((item) => lineOf(item, say) ?? [])
    .join('\n');
