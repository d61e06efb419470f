import { isAcceptedFile } from '#/library/files/documentTypes';
import { pictureTypeOf, TELLING_BYTES } from '#/utils/pictureTypeOf';
import type { UploadedFile, UploadRejection } from './UploadedFile';

/** Finds what only calls itself a picture, and gives the others the type that they really have. */
export const examinePictures = async (files: readonly UploadedFile[]) => {
  const genuine: UploadedFile[] = [];
  const rejected: UploadRejection[] = [];
  for (const file of files) {
    // Of other kinds and of empty files something else is said.
    const isInQuestion = file.type === 'image' && file.size > 0 && isAcceptedFile(file);
    // What can't be read now will say so when it is copied.
    const start = isInQuestion && (await file.readStart(TELLING_BYTES).catch(() => null));
    const mimeType = start ? pictureTypeOf(start) : file.mimeType;
    if (mimeType) genuine.push({ ...file, mimeType });
    else rejected.push({ name: file.name, reason: 'no_picture' });
  }
  return { genuine, rejected };
};
