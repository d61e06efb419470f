import { takeSystemPhoto } from '#/device/camera';
import { readCopiedPictures } from '#/device/clipboard';
import { describeFile, pickAddresses } from '#/device/pickFile';
import { ACCEPTED_EXTENSIONS, ACCEPTED_MIME_TYPES } from '#/library/files/documentTypes';
import { toUploadedFile, type UploadedFile } from './UploadedFile';

/** Safari makes a JPEG of an iPhone's photos only for a page that names the types it takes. */
const ACCEPTED = [...ACCEPTED_MIME_TYPES, ...ACCEPTED_EXTENSIONS.map((extension) => `.${extension}`)];

export const pickFilesAsUploaded = async (): Promise<UploadedFile[]> =>
  (await pickAddresses(ACCEPTED, { allowsSeveral: true })).map(toUploadedFile);

/** For files that the browser hands over: dropped or pasted ones. */
export const dropFilesToUploaded = (files: readonly File[]): UploadedFile[] =>
  files.map((file) => toUploadedFile(describeFile(file)));

export const clipboardImagesSupported = () => readCopiedPictures !== undefined;

/** Rejects when the user or the browser refuses. */
export const readClipboardAsUploaded = async (): Promise<UploadedFile[]> =>
  dropFilesToUploaded((await readCopiedPictures?.()) ?? []);

export class SystemCameraUnavailableError extends Error {
  override readonly name = 'SystemCameraUnavailableError';
  constructor(readonly reason: unknown) {
    super('the system camera is not available on this device');
  }
}

/** One photo, or none. Fails with a `SystemCameraUnavailableError` where our own camera has to take its place. */
export const captureWithSystemCamera = async (): Promise<UploadedFile[]> => {
  const photo = await takeSystemPhoto().catch((error) => {
    throw new SystemCameraUnavailableError(error);
  });
  return photo ? [toUploadedFile(photo)] : [];
};
