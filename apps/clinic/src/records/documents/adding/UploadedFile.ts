import type { PickedAddress } from '#/device/pickFile';
import { resolveUploadMimeType } from '#/library/files/documentTypes';

/** A file that somebody offers: picked, photographed, pasted or dropped. */
export type UploadedFile = {
  /** Where its bytes can be read: a local file, or an object URL in browsers. */
  uri: string;
  name: string;
  mimeType: string;
  size: number;
  type: 'image' | 'document';
} & Pick<PickedAddress, 'readStart' | 'letGo'>;

export type UploadRejectionReason =
  | 'unsupported_type'
  | 'unsupported_photo'
  | 'dicom'
  | 'empty'
  | 'no_picture'
  | 'too_large'
  | 'device_storage_full'
  | 'stage_failed';
export type UploadRejection = { name: string; reason: UploadRejectionReason };

export const withType = <File extends object>(file: File, mimeType: string) => ({
  ...file,
  mimeType,
  type: mimeType.startsWith('image/') ? ('image' as const) : ('document' as const),
});

export const toUploadedFile = ({ address, mimeType, ...file }: PickedAddress): UploadedFile =>
  withType({ ...file, uri: address }, resolveUploadMimeType(file.name, mimeType));
