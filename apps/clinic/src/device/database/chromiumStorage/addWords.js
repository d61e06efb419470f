/**
 * Adds to the log's checksum, in the way of SQLite's own logs: https://www.sqlite.org/fileformat.html#checksum_algorithm
 *
 * @param {{ s0: number, s1: number }} checksum
 * @param {Uint32Array} words
 */
export const addWords = (checksum, words) => {
  const integers = new Int32Array(words.buffer, words.byteOffset, words.length);
  let s0 = checksum.s0 | 0;
  let s1 = checksum.s1 | 0;
  for (let i = 0; i < integers.length; i += 2) {
    s0 = (((s0 + integers[i]) | 0) + s1) | 0;
    s1 = (((s1 + integers[i + 1]) | 0) + s0) | 0;
  }
  checksum.s0 = s0 >>> 0;
  checksum.s1 = s1 >>> 0;
};
