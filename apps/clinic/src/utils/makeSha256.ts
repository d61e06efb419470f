/**
 * Computes SHA-256 piece by piece. Input of any size is collected in a block of 64 bytes, and each
 * full block is mixed into eight words of state; the digest pads the message through the same path
 * and writes the state out. All steps share the block, its fill and the total, so each hash serves
 * one message and its digest is taken once, at the end.
 */
const BLOCK_BYTES = 64;

const isPrime = (number: number) => {
  for (let divisor = 2; divisor * divisor <= number; divisor++) if (number % divisor === 0) return false;
  return true;
};
/**
 * Up to 311, the 64th prime, which gives one constant for each of the 64 rounds.
 */
const primes = Array.from({ length: 310 }, (_, index) => index + 2).filter(isPrime);
const fractionBits = (number: number) => (number % 1) * 2 ** 32;

const START = Int32Array.from(primes.slice(0, 8), (prime) => fractionBits(Math.sqrt(prime)) | 0);
const ROUNDS = Int32Array.from(primes, (prime) => fractionBits(Math.cbrt(prime)) | 0);

const turn = (word: number, bits: number) => (word >>> bits) | (word << (32 - bits));

/** The SHA-256 digest of what comes in pieces, as a large file does. The platforms' own digests want it whole. */
export const makeSha256 = () => {
  const state = START.slice();
  const words = new Int32Array(ROUNDS.length);
  const block = new Uint8Array(BLOCK_BYTES);
  const blockView = new DataView(block.buffer);
  let filled = 0;
  let total = 0;

  const mixBlock = () => {
    // DataView reads big-endian by default, the byte order of SHA-256.
    for (let index = 0; index < 16; index++) words[index] = blockView.getInt32(index * 4);
    for (let index = 16; index < words.length; index++) {
      const early = words[index - 15] as number;
      const late = words[index - 2] as number;
      const first = turn(early, 7) ^ turn(early, 18) ^ (early >>> 3);
      const second = turn(late, 17) ^ turn(late, 19) ^ (late >>> 10);
      // Storing into an Int32Array wraps the sum to 32 bits.
      words[index] = (words[index - 16] as number) + first + (words[index - 7] as number) + second;
    }
    let [a, b, c, d, e, f, g, h] = state as unknown as [number, number, number, number, number, number, number, number];
    for (let index = 0; index < words.length; index++) {
      const input = (ROUNDS[index] as number) + (words[index] as number);
      const first = (h + (turn(e, 6) ^ turn(e, 11) ^ turn(e, 25)) + ((e & f) ^ (~e & g)) + input) | 0;
      const majority = (a & b) ^ (a & c) ^ (b & c);
      const second = (turn(a, 2) ^ turn(a, 13) ^ turn(a, 22)) + majority;
      h = g;
      g = f;
      f = e;
      e = (d + first) | 0;
      d = c;
      c = b;
      b = a;
      a = (first + second) | 0;
    }
    for (const [index, word] of [a, b, c, d, e, f, g, h].entries()) state[index] = (state[index] as number) + word;
  };

  const update = (bytes: Uint8Array) => {
    total += bytes.length;
    for (let from = 0; from < bytes.length; ) {
      // Takes no more than the block still lacks: with 60 bytes filled, 4 of 10 new ones complete
      // it and 6 begin the next.
      const part = bytes.subarray(from, from + BLOCK_BYTES - filled);
      block.set(part, filled);
      filled += part.length;
      from += part.length;
      if (filled < BLOCK_BYTES) return;
      mixBlock();
      filled = 0;
    }
  };

  return {
    update,
    /** In lower-case hexadecimal digits. Nothing can follow. */
    digest: (): string => {
      // The length is written down before the padding, which update adds to the total as well.
      const length = new DataView(new ArrayBuffer(8));
      // The upper half of the count in bits: total * 8 / 2 ** 32.
      length.setUint32(0, total / 2 ** 29);
      length.setUint32(4, total * 8);
      // The 9 bytes are 0x80 and the length. With 55 filled the gap is 0; with 56 it is 63, which
      // takes a second block.
      const gap = (2 * BLOCK_BYTES - 9 - filled) % BLOCK_BYTES;
      update(Uint8Array.of(0x80, ...new Uint8Array(gap)));
      update(new Uint8Array(length.buffer));
      // The words are signed; the shift makes them unsigned before they are written.
      return Array.from(state, (word) => (word >>> 0).toString(16).padStart(8, '0')).join('');
    },
  };
};
