import { withLocalDigits } from '#/library/locale/withLocalDigits';

/** Writes a number with all its decimals, which formatters would round: a dose of 0.0005 is not 0.001. */
export const writeNumber = (number: number | string | null | undefined, formatter: Intl.NumberFormat) => {
  const [, mark = '.'] = formatter.format(1.5);
  return typeof number === 'number' ? withLocalDigits(String(number).replace('.', mark), formatter) : (number ?? '');
};
