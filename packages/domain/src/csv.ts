/**
 * Spreadsheet programs run texts that begin like this as formulas (CSV injection), also after blanks, and in the
 * full-width forms of Asian keyboards.
 */
const FORMULA = /^\s*[=+\-@＝＋－＠]/;
/** Only ever a number: "-12.5", "+963944123456", or several phone numbers. */
const NUMBERS = /^[+-]?\d[\d.]*(, \+?\d+)*$/;
const SPECIAL = /[",\r\n\ufeff]/;

/** A text typed by anybody must not become a formula on the computer of whoever opens the file. */
export const harmlessText = (text: string): string => (FORMULA.test(text) && !NUMBERS.test(text) ? `'${text}` : text);

const needsQuotes = (text: string) => SPECIAL.test(text) || text.startsWith(' ') || text.endsWith(' ');
const quoted = (text: string) => (needsQuotes(text) ? `"${text.replaceAll('"', '""')}"` : text);

/** One line of a CSV file, without its end. */
export const csvRecord = (texts: readonly string[]): string => texts.map(quoted).join(',');
