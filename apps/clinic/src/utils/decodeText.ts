import { decodeCp1256 } from './decodeCp1256';

/** One damaged letter makes no other encoding of a file: UTF-8 read as another leaves hardly a letter whole. */
const isMostlyBroken = (text: string) => {
  let broken = 0;
  let whole = 0;
  for (let at = 0; at < text.length; at++) {
    const code = text.charCodeAt(at);
    if (code === 0xfffd) broken++;
    else if (code > 0x7f) whole++;
  }
  return broken > whole;
};

const decodeUtf16 = (bytes: Uint8Array, isLittleEndian: boolean) => {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  const parts: string[] = [];
  const codes: number[] = [];
  for (let at = 0; at + 1 < bytes.length; at += 2) {
    codes.push(view.getUint16(at, isLittleEndian));
    if (codes.length < 4096) continue;
    parts.push(String.fromCharCode(...codes));
    codes.length = 0;
  }
  return parts.join('') + String.fromCharCode(...codes);
};

/**
 * The text of a file from elsewhere: UTF-8, UTF-16, or Windows-1256 as Excel writes it in Arabic. A text begins with
 * a mark or an ASCII letter, so a zero among its first bytes means UTF-16. Telephones can decode UTF-8 alone.
 */
export const decodeText = (bytes: Uint8Array) => {
  const [first, second] = bytes;
  if ((first === 0xff && second === 0xfe) || second === 0) return decodeUtf16(bytes, true).replace(/^\uFEFF/, '');
  if ((first === 0xfe && second === 0xff) || first === 0) return decodeUtf16(bytes, false).replace(/^\uFEFF/, '');
  const text = new TextDecoder().decode(bytes);
  return text.includes('\uFFFD') && isMostlyBroken(text) ? decodeCp1256(bytes) : text;
};
