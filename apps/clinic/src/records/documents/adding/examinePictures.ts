import { isAcceptedFile } from '#/library/files/documentTypes';
import { pictureTypeOf, SIGNATURE_BYTES } from '#/utils/pictureTypeOf';
import { type UploadedFile, type UploadRejection, withType } from './UploadedFile';

/** Reads the first bytes of pictures: rejects files that only claim to be one, and corrects the type of the others. */
export const examinePictures = async (files: readonly UploadedFile[]) => {
  const genuine: UploadedFile[] = [];
  const rejected: UploadRejection[] = [];
  for (const file of files) {
    const isAccepted = isAcceptedFile(file);
    // Empty files are rejected later, for being empty.
    const isInQuestion = file.size > 0 && (file.type === 'image' || !isAccepted);
    // A file that can't be read is rejected when it is copied.
    const start = isInQuestion && (await file.readStart(SIGNATURE_BYTES).catch(() => null));
    const pictureType = start && pictureTypeOf(start);
    const examined = pictureType ? withType(file, pictureType) : file;
    if (start && isAccepted && !pictureType) rejected.push({ name: file.name, reason: 'no_picture' });
    // A file whose name is refused stays refused, whatever it contains. Its content may only give a better reason.
    else genuine.push(isAccepted || !isAcceptedFile(examined) ? examined : file);
  }
  return { genuine, rejected };
};
