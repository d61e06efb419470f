import { dropDirectionMarks, toWesternDigits } from '@quorvelane/domain/arabic';
import { CURRENCIES_WITH_THOUSANDTHS } from '@quorvelane/domain/currencies';

export type DecimalMark = '.' | ',';

const SIGNS: Readonly<Record<string, string>> = { '×': '*', '÷': '/', '−': '-', '،': ',' };

/** What is copied with an amount: "$", "US$", "AED", "ل.س". A word such as "ألف" changes its worth, and stays. */
const CURRENCY = String.raw`(?:[A-Z]{0,3}\p{Sc}|[A-Z]{3}|\p{Script=Arabic}\.\p{Script=Arabic}\.?)`;
const CURRENCY_BEFORE = new RegExp(String.raw`^\s*${CURRENCY}\s*(?=\d)`, 'u');
const CURRENCY_AFTER = new RegExp(String.raw`(\d)\s*${CURRENCY}\s*$`, 'u');

const GROUPED_BY_BLANKS = /\b\d{1,3}(?:\s\d{3})+(?!\d)/g;
const GROUPED = /^[1-9]\d{0,2}(?:([.,])\d{3}(?:\1\d{3})*)?$/;

type Reading = { decimalMark: DecimalMark; currency?: string; isFactor: boolean };

/** Whether a mark alone before three digits divides thousands; otherwise, it begins the decimals. */
const dividesThousands = (mark: string, digits: string, { decimalMark, currency, isFactor }: Reading) => {
  const isAsClinicWrites = mark !== decimalMark;
  if (!currency) return isAsClinicWrites;
  // Clinics in Tunisia and Libya write thousands with a blank, the others with a comma.
  if (CURRENCIES_WITH_THOUSANDTHS.includes(currency)) return mark === ',' && isAsClinicWrites;
  // "100*1.125" is 112.5. But nobody ends a factor with a zero: "4*75.000" is the price of four teeth.
  return isFactor && !digits.endsWith('0') ? isAsClinicWrites : true;
};

/** One number as it was written, its marks told apart; what is no number stays as it is. */
const readOne = (written: string, reading: Reading) => {
  const at = Math.max(written.lastIndexOf('.'), written.lastIndexOf(','));
  if (at < 0) return written;
  const [mark = '', whole, rest] = [written[at], written.slice(0, at), written.slice(at + 1)];
  const [isGrouped, earlier] = GROUPED.exec(whole) ?? [];
  if (/[.,]/.test(whole) && !isGrouped) return written;
  const isOneMoreGroup =
    isGrouped && rest.length === 3 && (earlier ? mark === earlier : dividesThousands(mark, rest, reading));
  return whole.replace(/[.,]/g, '') + (isOneMoreGroup ? '' : '.') + rest;
};

/**
 * Numbers and arithmetic as people type and copy them, in ASCII digits with a point as the only mark. With a `currency`
 * they are money, in which a mark alone before three digits divides thousands: nobody means thousandths of a pound. Only
 * some dinars and rials have them. Other numbers are read as the clinic writes them. Before any other number of digits,
 * a mark alone begins the decimals. Nothing else reads typed numbers: the test is the table of what "12,5" and "1,250"
 * mean.
 *
 *     toPlainNumbers('١٢٫٥ + 1,250') // '12.5 + 1250'
 *     toPlainNumbers('75.000', '.', 'SYP') // '75000'
 */
export const toPlainNumbers = (text: string, decimalMark: DecimalMark = '.', currency?: string) =>
  dropDirectionMarks(toWesternDigits(text))
    .replace(/[×÷−،]/g, (sign) => SIGNS[sign] ?? sign)
    .replaceAll('٫', decimalMark)
    .replaceAll('٬', decimalMark === '.' ? ',' : '.')
    .replace(CURRENCY_BEFORE, '')
    .replace(CURRENCY_AFTER, '$1')
    .replace(GROUPED_BY_BLANKS, (number) => number.replace(/\s/g, ''))
    .replace(/[\d.,]+/g, (number, at: number, all: string) => {
      const isFactor = /[*/]\s*$/.test(all.slice(0, at)) || /^\s*\*/.test(all.slice(at + number.length));
      return readOne(number, { decimalMark, currency, isFactor });
    });
