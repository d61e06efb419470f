/** The signatures ("magic numbers") with which files of each type begin; `?` stands for any byte. */
const SIGNATURES: readonly (readonly [type: string, signature: string])[] = [
  ['image/jpeg', '\xff\xd8\xff'],
  ['image/png', '\x89PNG'],
  ['image/gif', 'GIF8'],
  ['image/webp', 'RIFF????WEBP'],
  ['image/tiff', 'II*\0'],
  ['image/tiff', 'MM\0*'],
  ['image/bmp', 'BM'],
  ['image/avif', '????ftypavi'],
  // Phones give such photos names that end in ".jpg", too.
  ['image/heic', '????ftyphe'],
  ['image/heic', '????ftypmif1'],
  // On a disc from the radiologist they mostly have no ending.
  ['application/dicom', `${'?'.repeat(128)}DICM`],
];

/** The length of the longest signature. */
export const SIGNATURE_BYTES = 132;

/** The type of a picture by its first bytes, whatever its name says; null for anything else. */
export const pictureTypeOf = (start: Uint8Array): string | null => {
  const text = String.fromCharCode(...start.subarray(0, SIGNATURE_BYTES));
  const matches = (signature: string) => [...signature].every((byte, at) => byte === '?' || byte === text[at]);
  return SIGNATURES.find(([, signature]) => matches(signature))?.[0] ?? null;
};
