/** SHA-256 (FIPS 180-4) for streams: browsers and phones can only hash what is in memory as a whole. */

const BLOCK_BYTES = 64;
/** Where the length of the message stands in the last block. */
const LENGTH_AT = 56;
/**
 * Many of these words exceed the signed 32-bit range; `Int32Array.from` wraps them to negative
 * numbers with the same bits.
 */
const INITIAL_STATE = [0x6a09e667, 0xbb67ae85, 0x3c6ef372, 0xa54ff53a, 0x510e527f, 0x9b05688c, 0x1f83d9ab, 0x5be0cd19];
const ROUND_CONSTANTS = Int32Array.from([
  0x428a2f98, 0x71374491, 0xb5c0fbcf, 0xe9b5dba5, 0x3956c25b, 0x59f111f1, 0x923f82a4, 0xab1c5ed5, 0xd807aa98,
  0x12835b01, 0x243185be, 0x550c7dc3, 0x72be5d74, 0x80deb1fe, 0x9bdc06a7, 0xc19bf174, 0xe49b69c1, 0xefbe4786,
  0x0fc19dc6, 0x240ca1cc, 0x2de92c6f, 0x4a7484aa, 0x5cb0a9dc, 0x76f988da, 0x983e5152, 0xa831c66d, 0xb00327c8,
  0xbf597fc7, 0xc6e00bf3, 0xd5a79147, 0x06ca6351, 0x14292967, 0x27b70a85, 0x2e1b2138, 0x4d2c6dfc, 0x53380d13,
  0x650a7354, 0x766a0abb, 0x81c2c92e, 0x92722c85, 0xa2bfe8a1, 0xa81a664b, 0xc24b8b70, 0xc76c51a3, 0xd192e819,
  0xd6990624, 0xf40e3585, 0x106aa070, 0x19a4c116, 0x1e376c08, 0x2748774c, 0x34b0bcb5, 0x391c0cb3, 0x4ed8aa4a,
  0x5b9cca4f, 0x682e6ff3, 0x748f82ee, 0x78a5636f, 0x84c87814, 0x8cc70208, 0x90befffa, 0xa4506ceb, 0xbef9a3f7,
  0xc67178f2,
]);

/**
 * A tuple, so that destructuring the state yields numbers and not possibly undefined ones.
 */
type State = [number, number, number, number, number, number, number, number];

/**
 * Takes a message in pieces of any size through `update`, then gives its hash through `digestHex`,
 * after which no more bytes are accepted. Whole blocks go straight into `state`; a rest shorter
 * than a block waits in `block` for the next call.
 */
export class Sha256Hasher {
  private readonly state = Int32Array.from(INITIAL_STATE);
  /**
   * Reused for each block, which spares an allocation per 64 bytes.
   */
  private readonly schedule = new Int32Array(ROUND_CONSTANTS.length);
  private readonly block = new Uint8Array(BLOCK_BYTES);
  /**
   * Between updates this is 0 to 63, so `finish` has room for at least the marker byte.
   */
  private filled = 0;
  private totalBytes = 0;
  private isFinished = false;

  update(bytes: Uint8Array) {
    if (this.isFinished) throw new Error('Sha256Hasher: update() after digestHex()');
    this.totalBytes += bytes.length;
    let at = 0;
    // Completes a block begun earlier. With 60 bytes waiting and 10 arriving, 4 fill the block and
    // 6 are left for the lines below.
    if (this.filled) {
      at = Math.min(BLOCK_BYTES - this.filled, bytes.length);
      this.block.set(bytes.subarray(0, at), this.filled);
      this.filled += at;
      // Without this return, the lines below would set `filled` to 0 and lose the waiting bytes.
      if (this.filled < BLOCK_BYTES) return;
      this.compress(this.block, 0);
    }
    for (; at + BLOCK_BYTES <= bytes.length; at += BLOCK_BYTES) this.compress(bytes, at);
    // The rest is copied, so the caller may reuse its array afterwards.
    this.block.set(bytes.subarray(at));
    this.filled = bytes.length - at;
  }

  digestHex() {
    if (!this.isFinished) this.finish();
    // `>>> 0` turns signed words into unsigned ones, and the padding keeps leading zeros, so the
    // result has 64 digits.
    return Array.from(this.state, (word) => (word >>> 0).toString(16).padStart(8, '0')).join('');
  }

  private finish() {
    this.isFinished = true;
    // Clears what an earlier block has left behind the waiting bytes.
    this.block.fill(0, this.filled);
    this.block[this.filled] = 0x80;
    // The length needs the last 8 bytes. With 55 bytes waiting, the marker stands at 55 and the
    // length fits; with 56 it doesn't, and goes into a block of its own.
    if (this.filled >= LENGTH_AT) {
      this.compress(this.block, 0);
      this.block.fill(0);
    }
    const totalBits = this.totalBytes * 8;
    const view = new DataView(this.block.buffer);
    // Bit operations would cut the number to 32 bits, so the upper half is found by division: 2 **
    // 29 bytes are 2 ** 32 bits, giving 1 here and 0 below.
    view.setUint32(LENGTH_AT, Math.floor(totalBits / 2 ** 32));
    view.setUint32(LENGTH_AT + 4, totalBits);
    this.compress(this.block, 0);
  }

  // The rotations are written out: phones interpret this code, and a function call would cost more than a rotation.
  private compress(bytes: Uint8Array, offset: number) {
    const { state, schedule: words } = this;
    // `bytes` may be a part of a larger buffer, hence `byteOffset`. `DataView` reads big-endian by
    // default, as SHA-256 requires.
    const view = new DataView(bytes.buffer, bytes.byteOffset + offset, BLOCK_BYTES);
    for (let i = 0; i < 16; i++) words[i] = view.getInt32(i * 4);
    for (let i = 16; i < words.length; i++) {
      const early = words[i - 15] as number;
      const late = words[i - 2] as number;
      const mixedEarly = ((early >>> 7) | (early << 25)) ^ ((early >>> 18) | (early << 14)) ^ (early >>> 3);
      const mixedLate = ((late >>> 17) | (late << 15)) ^ ((late >>> 19) | (late << 13)) ^ (late >>> 10);
      // The sum may exceed 32 bits; storing it in an `Int32Array` wraps it.
      words[i] = (words[i - 16] as number) + mixedEarly + (words[i - 7] as number) + mixedLate;
    }
    let [a, b, c, d, e, f, g, h] = state as unknown as State;
    for (let i = 0; i < words.length; i++) {
      const choice = (e & f) ^ (~e & g);
      const majority = (a & b) ^ (a & c) ^ (b & c);
      const mixedE = ((e >>> 6) | (e << 26)) ^ ((e >>> 11) | (e << 21)) ^ ((e >>> 25) | (e << 7));
      const mixedA = ((a >>> 2) | (a << 30)) ^ ((a >>> 13) | (a << 19)) ^ ((a >>> 22) | (a << 10));
      // Five 32-bit numbers add up exactly in a double, so wrapping can wait until `e` and `a` are
      // set.
      const sum = h + mixedE + choice + (ROUND_CONSTANTS[i] as number) + (words[i] as number);
      // The order matters: each variable takes its neighbour's value before that one is
      // overwritten.
      h = g;
      g = f;
      f = e;
      e = (d + sum) | 0;
      d = c;
      c = b;
      b = a;
      a = (sum + mixedA + majority) | 0;
    }
    for (const [i, word] of [a, b, c, d, e, f, g, h].entries()) state[i] = (state[i] as number) + word;
  }
}

export const sha256Hex = (bytes: Uint8Array) => {
  const hasher = new Sha256Hasher();
  hasher.update(bytes);
  return hasher.digestHex();
};
