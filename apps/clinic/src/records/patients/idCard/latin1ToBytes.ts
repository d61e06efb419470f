import { decodeCp1256 } from '#/utils/decodeCp1256';

const byteOfLetter = new Map(Array.from({ length: 256 }, (_, byte) => [decodeCp1256(Uint8Array.of(byte)), byte]));

/** The bytes of a code whose reader gives one character for each; `lossy` where it gave another one. */
export const latin1ToBytes = (text: string): { bytes: Uint8Array; lossy: boolean } => {
  let lossy = false;
  const bytes = Uint8Array.from(text, (character) => {
    const code = character.charCodeAt(0);
    if (code <= 255) return code;
    lossy = true;
    // Some readers guess that the bytes are Arabic, and give the letters themselves.
    return byteOfLetter.get(character) ?? '?'.charCodeAt(0);
  });
  return { bytes, lossy };
};
