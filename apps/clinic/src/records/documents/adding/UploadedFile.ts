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
  'unsupported_type' | 'empty' | 'no_picture' | 'too_large' | 'device_storage_full' | 'stage_failed';
export type UploadRejection = { name: string; reason: UploadRejectionReason };

const typeOf = (mimeType: string) => (mimeType.startsWith('image/') ? 'image' : 'document');

export const toUploadedFile = ({ address, mimeType: told, ...file }: PickedAddress): UploadedFile => {
  const mimeType = resolveUploadMimeType(file.name, told);
  return { ...file, uri: address, mimeType, type: typeOf(mimeType) };
};
