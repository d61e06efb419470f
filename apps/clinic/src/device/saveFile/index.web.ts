import type { SaveFile } from './SaveFile';

export type { SaveFile } from './SaveFile';

/** Long enough for a browser that asks where to put the file. */
const KEPT_FOR_MS = 60_000;

/** A download: where it goes is between the user and the browser. */
export const saveFile: SaveFile = async (data, fileName, mimeType) => {
  const address = URL.createObjectURL(new Blob([data as BlobPart], { type: mimeType }));
  const link = Object.assign(document.createElement('a'), { href: address, download: fileName });
  document.body.append(link);
  link.click();
  link.remove();
  setTimeout(() => URL.revokeObjectURL(address), KEPT_FOR_MS);
  return true;
};
