const DIGITS = '0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz';

/**
 * The keys of a list that was put in order once, as the application makes them: its own sort between them.
 *
 *     orderKey(0) // 'a0'
 */
export const orderKey = (index: number): string => {
  const digit = DIGITS[index];
  if (!digit) throw new RangeError(`No such place in a short list: ${index}`);
  return `a${digit}`;
};
