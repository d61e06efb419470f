/** How pictures of each kind begin; `?` stands for any sign. */
const STARTS: readonly (readonly [type: string, start: string])[] = [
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

/** So many bytes tell what a picture is. */
export const TELLING_BYTES = 132;

/** What a picture is by its first bytes, whatever its name says; null for what is none. */
export const pictureTypeOf = (start: Uint8Array): string | null => {
  const text = String.fromCharCode(...start.subarray(0, TELLING_BYTES));
  const begins = (signs: string) => [...signs].every((sign, at) => sign === '?' || sign === text[at]);
  return STARTS.find(([, signs]) => begins(signs))?.[0] ?? null;
};
