import { decodeCp1256 } from './decodeCp1256';
import { inSteps } from './inSteps';

const decoder = new TextDecoder();

/**
 * A few invalid characters don't mean another encoding. Arabic in Windows-1256, though, is nearly all invalid when it
 * is read as UTF-8.
 */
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

/** A text in UTF-16 begins with a byte order mark, or else with an ASCII character, of which one byte is zero. */
const isUtf16 = ([first, second]: Uint8Array) => first === 0 || second === 0 || (first ?? 0) + (second ?? 0) === 0x1fd;

const isLittleEndian = (bytes: Uint8Array) => bytes[0] === 0xff || bytes[1] === 0;

/** Phones can decode nothing but UTF-8 by themselves. */
const decodeUtf16 = (bytes: Uint8Array, isLittle: boolean) => {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  let text = '';
  for (let at = 0; at + 1 < bytes.length; at += 2) text += String.fromCharCode(view.getUint16(at, isLittle));
  return text.replace(/^\ufeff/, '');
};

/** Reads a text in whichever encoding it was saved: UTF-8, UTF-16, or Windows-1256, as Excel saves Arabic. */
export const decodeText = (bytes: Uint8Array) => {
  if (isUtf16(bytes)) return decodeUtf16(bytes, isLittleEndian(bytes));
  const text = decoder.decode(bytes);
  return text.includes('\ufffd') && isMostlyBroken(text) ? decodeCp1256(bytes) : text;
};

const LINE_FEED = 0x0a;
const PIECE_BYTES = 262_144;

/** `decodeText` for files of any size: it works in steps, so that the screen stays usable. */
export const decodeFile = async (bytes: Uint8Array) => {
  const isWide = isUtf16(bytes);
  const pieces: Uint8Array[] = [];
  for (let from = 0, to = 0; from < bytes.length; from = to) {
    to = isWide ? from + PIECE_BYTES : bytes.indexOf(LINE_FEED, from + PIECE_BYTES) + 1 || bytes.length;
    pieces.push(bytes.subarray(from, to));
  }
  const decode = isWide ? (piece: Uint8Array) => decodeUtf16(piece, isLittleEndian(bytes)) : decodeText;
  const texts: string[] = [];
  await inSteps(pieces, (piece) => texts.push(decode(piece)));
  return texts.join('');
};
