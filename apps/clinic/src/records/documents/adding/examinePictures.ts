import { isAcceptedFile } from '#/library/files/documentTypes';
import { pictureTypeOf, SIGNATURE_BYTES } from '#/utils/pictureTypeOf';
import { type UploadedFile, type UploadRejection, withType } from './UploadedFile';

/** Finds what only calls itself a picture, and gives all that is one the type that it really has. */
export const examinePictures = async (files: readonly UploadedFile[]) => {
  const genuine: UploadedFile[] = [];
  const rejected: UploadRejection[] = [];
  for (const file of files) {
    const isAccepted = isAcceptedFile(file);
    // Of empty files something else is said.
    const isInQuestion = file.size > 0 && (file.type === 'image' || !isAccepted);
    // What can't be read now will say so when it is copied.
    const start = isInQuestion && (await file.readStart(SIGNATURE_BYTES).catch(() => null));
    const pictureType = start && pictureTypeOf(start);
    const examined = pictureType ? withType(file, pictureType) : file;
    if (start && isAccepted && !pictureType) rejected.push({ name: file.name, reason: 'no_picture' });
    // What can't be added by its name can't by its content either, which may only say better why.
    else genuine.push(isAccepted || !isAcceptedFile(examined) ? examined : file);
  }
  return { genuine, rejected };
};
