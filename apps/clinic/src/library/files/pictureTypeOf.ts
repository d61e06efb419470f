/** How files of each kind begin; null stands for any byte. */
const BEGINNINGS: readonly [type: string, bytes: readonly (number | null)[]][] = [
  ['image/jpeg', [0xff, 0xd8, 0xff]],
  ['image/png', [0x89, 0x50, 0x4e, 0x47]],
  ['image/gif', [0x47, 0x49, 0x46, 0x38]],
  ['image/webp', [0x52, 0x49, 0x46, 0x46, null, null, null, null, 0x57, 0x45, 0x42, 0x50]],
  ['image/tiff', [0x49, 0x49, 0x2a, 0x00]],
  ['image/tiff', [0x4d, 0x4d, 0x00, 0x2a]],
  ['image/bmp', [0x42, 0x4d]],
  // Phones give such photos names that end in ".jpg", too.
  ['image/heic', [null, null, null, null, 0x66, 0x74, 0x79, 0x70]],
];

/** So many bytes tell what a picture is. */
export const TELLING_BYTES = 12;

/** What a picture is by its first bytes, whatever its name says; null for what is none. */
export const pictureTypeOf = (start: Uint8Array): string | null =>
  BEGINNINGS.find(([, bytes]) => bytes.every((byte, index) => byte === null || byte === start[index]))?.[0] ?? null;
