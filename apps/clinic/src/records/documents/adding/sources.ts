import { takeSystemPhoto } from '#/device/camera';
import { readCopiedPictures } from '#/device/clipboard';
import { describeFile, pickAddresses } from '#/device/pickFile';
import { ACCEPTED_EXTENSIONS, ACCEPTED_MIME_TYPES } from '#/library/files/documentTypes';
import { toUploadedFile, type UploadedFile } from './UploadedFile';

/** The accepted types are always named: only then does Safari convert an iPhone's photos to JPEG. */
const ACCEPTED = [...ACCEPTED_MIME_TYPES, ...ACCEPTED_EXTENSIONS.map((extension) => `.${extension}`)];

export const pickFilesAsUploaded = async (): Promise<UploadedFile[]> =>
  (await pickAddresses(ACCEPTED, { allowsSeveral: true })).map(toUploadedFile);

/** For `File`s that a browser hands over: dropped or pasted ones. */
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

/** One photo, or none. Rejects with a `SystemCameraUnavailableError` where `PhotoLayer` has to take its place. */
export const captureWithSystemCamera = async (): Promise<UploadedFile[]> => {
  const photo = await takeSystemPhoto().catch((error) => {
    throw new SystemCameraUnavailableError(error);
  });
  return photo ? [toUploadedFile(photo)] : [];
};
