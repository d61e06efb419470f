const DIGITS = '0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz';

/**
 * The keys of a list that was put in order once, as the application makes them: its own sort between them. Their first
 * letter says how many digits follow.
 *
 *     orderKey(0) // 'a0'
 *     orderKey(62) // 'b00'
 */
export const orderKey = (index: number): string => {
  let length = 1;
  let rest = index;
  for (; rest >= DIGITS.length ** length; length++) rest -= DIGITS.length ** length;
  let digits = '';
  for (let place = 0; place < length; place++) {
    digits = `${DIGITS[rest % DIGITS.length]}${digits}`;
    rest = Math.floor(rest / DIGITS.length);
  }
  return `${'abcdef'[length - 1]}${digits}`;
};
