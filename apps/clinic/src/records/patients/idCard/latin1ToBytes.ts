import { decodeCp1256 } from '#/utils/decodeCp1256';

const byteOfLetter = new Map(Array.from({ length: 256 }, (_, byte) => [decodeCp1256(Uint8Array.of(byte)), byte]));

/**
 * Converts a barcode's text back to bytes, for readers that return one character per byte. `lossy` if a character
 * doesn't fit into a byte.
 */
export const latin1ToBytes = (text: string): { bytes: Uint8Array; lossy: boolean } => {
  let lossy = false;
  const bytes = Uint8Array.from(text, (character) => {
    const code = character.charCodeAt(0);
    if (code <= 255) return code;
    lossy = true;
    // Some readers have already decoded the bytes as Arabic letters.
    return byteOfLetter.get(character) ?? '?'.charCodeAt(0);
  });
  return { bytes, lossy };
};
