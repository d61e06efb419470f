export type NumberPart = {
  type: 'trillions' | 'billions' | 'millions' | 'thousands' | 'hundreds' | 'tens' | 'ones';
  /** How many of its scale; of hundreds, tens and ones the number itself. */
  value: number;
  text: string;
};

// The index of each word is its number.
const ONES = ' واحد اثنان ثلاثة أربعة خمسة ستة سبعة ثمانية تسعة عشرة'.split(' ').concat('أحد عشر', 'اثنا عشر');
const TENS = '  عشرون ثلاثون أربعون خمسون ستون سبعون ثمانون تسعون'.split(' ');
const HUNDREDS = ' مائة مئتان ثلاثمائة أربعمائة خمسمائة ستمائة سبعمائة ثمانمائة تسعمائة'.split(' ');

const SCALES = [
  { type: 'trillions', one: 'تريليون', two: 'تريليونان', few: 'تريليونات' },
  { type: 'billions', one: 'مليار', two: 'ملياران', few: 'مليارات' },
  { type: 'millions', one: 'مليون', two: 'مليونان', few: 'ملايين' },
  { type: 'thousands', one: 'ألف', two: 'ألفان', few: 'آلاف' },
] as const;
const LIMIT = 1e15;

const counted = (count: number, { one, two, few }: (typeof SCALES)[number]) => {
  if (count === 1) return one;
  if (count === 2) return two;
  return `${numToWords(count)} ${count <= 10 ? few : one}`;
};

const belowHundred = (value: number): NumberPart => {
  const unit = value % 10;
  if (value <= 12) return { type: 'ones', value, text: ONES[value] ?? '' };
  if (value < 20) return { type: 'ones', value, text: `${ONES[unit]} عشر` };
  const tens = TENS[Math.floor(value / 10)] ?? '';
  return { type: 'tens', value, text: unit ? `${ONES[unit]} و${tens}` : tens };
};

/** A whole number in Arabic words, the largest scale first; empty for 0 and for what can't be said. */
export const numToWordsParts = (number: number | string): NumberPart[] => {
  const whole = Math.trunc(Number(number));
  if (!(whole > 0 && whole < LIMIT)) return [];
  const groups = String(whole).padStart(15, '0').match(/\d{3}/g)?.map(Number) ?? [];
  const parts: NumberPart[] = SCALES.flatMap((scale, index) => {
    const count = groups[index] ?? 0;
    return count > 0 ? [{ type: scale.type, value: count, text: counted(count, scale) }] : [];
  });
  const rest = whole % 1000;
  const hundreds = Math.floor(rest / 100);
  if (hundreds > 0) parts.push({ type: 'hundreds', value: hundreds * 100, text: HUNDREDS[hundreds] ?? '' });
  if (rest % 100 > 0) parts.push(belowHundred(rest % 100));
  return parts;
};

/** 2500 becomes "ألفان وخمسمائة". */
export const numToWords = (number: number | string): string =>
  numToWordsParts(number)
    .map(({ text }) => text)
    .join(' و')
    // Two hundred loses its last letter before what it counts.
    .replace('مئتان أ', 'مائتا أ')
    .replace('مئتان م', 'مائتا م');
