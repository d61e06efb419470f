import { pictureTypeOf, TELLING_BYTES } from '../../../library/files/pictureTypeOf';
import type { UploadedFile, UploadRejection } from './UploadedFile';

/** Finds what only calls itself a picture, and gives the others the type that they really have. */
export const examinePictures = async (files: readonly UploadedFile[]) => {
  const genuine: UploadedFile[] = [];
  const rejected: UploadRejection[] = [];
  for (const file of files) {
    // What can't be read now will say so when it is copied.
    const start = file.type === 'image' && file.size > 0 && (await file.readStart(TELLING_BYTES).catch(() => null));
    const mimeType = start ? pictureTypeOf(start) : file.mimeType;
    if (mimeType) genuine.push({ ...file, mimeType });
    else rejected.push({ name: file.name, reason: 'no_picture' });
  }
  return { genuine, rejected };
};
