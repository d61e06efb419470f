import { pause } from '#/utils/pause';
import { download } from './download';
import type { Downloads, SaveFile } from './SaveFile';

export type { Downloads, NewFile, SaveFile } from './SaveFile';

/** Long enough for a browser that asks where to put the file. */
const KEPT_FOR_MS = 60_000;
/** Chromium drops downloads beyond ten a second, and nobody hears of it. */
const BETWEEN_DOWNLOADS_MS = 110;

export const saveFile: SaveFile = async (data, fileName, mimeType) => {
  const address = URL.createObjectURL(new Blob([data as BlobPart], { type: mimeType }));
  download(address, fileName);
  setTimeout(() => URL.revokeObjectURL(address), KEPT_FOR_MS);
  return true;
};

export const downloads: Downloads = {
  kind: 'browser',
  save: (address, fileName) => {
    download(address, fileName);
    return pause(BETWEEN_DOWNLOADS_MS);
  },
};
