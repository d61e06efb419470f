import { roundToCents } from '@quorvelane/domain/currencies';
import { type DecimalMark, toPlainNumbers } from './toPlainNumbers';

const TOKENS = /\s*(\d+\.?\d*|\.\d+|[-+*/()])/y;

const tokenize = (text: string): string[] | undefined => {
  const tokens: string[] = [];
  TOKENS.lastIndex = 0;
  while (TOKENS.lastIndex < text.length) {
    const match = TOKENS.exec(text);
    if (!match?.[1]) return undefined;
    tokens.push(match[1]);
  }
  return tokens;
};

/**
 * The result of typed arithmetic; undefined when the text is no arithmetic, or has no finite result.
 *
 *     evaluateExpression('١٥٠٠+250*2') // 2000
 */
export const evaluateExpression = (text: string, decimalMark?: DecimalMark, currency?: string): number | undefined => {
  const tokens = tokenize(toPlainNumbers(text, decimalMark, currency).trim());
  if (!tokens?.length) return undefined;
  let position = 0;
  const take = (...wanted: string[]) => (wanted.includes(tokens[position] ?? '') ? tokens[position++] : undefined);

  const factor = (): number => {
    if (take('+')) return factor();
    if (take('-')) return -factor();
    if (take('(')) {
      const inner = sum();
      return take(')') ? inner : Number.NaN;
    }
    return Number(tokens[position++] ?? Number.NaN);
  };
  const product = (): number => {
    let result = factor();
    for (let sign = take('*', '/'); sign; sign = take('*', '/'))
      result = sign === '*' ? result * factor() : result / factor();
    return result;
  };
  const sum = (): number => {
    let result = product();
    for (let sign = take('+', '-'); sign; sign = take('+', '-'))
      result = sign === '+' ? result + product() : result - product();
    return result;
  };

  const result = sum();
  return position === tokens.length && Number.isFinite(result) ? result : undefined;
};

/** What a field for arithmetic holds: a number, nothing, or a text that is no arithmetic yet. */
export type AmountValue = number | string | null | undefined;

/** Reads such a field for what is no money, such as a percentage: a number, or null when there is none. */
export const readNumber = (value: AmountValue): number | null => {
  if (typeof value === 'number') return Number.isFinite(value) ? value : null;
  return value ? (evaluateExpression(value) ?? null) : null;
};

/** The one way to read an amount of money. It is in whole cents, as it is shown and paid: a third of 100 is 33.33. */
export const readAmount = (value: AmountValue): number | null => {
  const amount = readNumber(value);
  return amount === null ? null : roundToCents(amount);
};

/** Amounts are never negative: whose money went where follows from the kind of a record. */
export const NEGATIVE_AMOUNT_ERROR = 'يجب إدخال مبلغ أكبر من صفر';
