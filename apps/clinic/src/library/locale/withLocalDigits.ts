/** A text such as a file number in the digits that the clinic reads. */
export const withLocalDigits = (text: string, { format }: Pick<Intl.NumberFormat, 'format'>) =>
  text.replace(/\d/g, (digit) => format(Number(digit)));
