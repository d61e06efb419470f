/*
 * Sorts offered files into those that can be added and those that can't, each of the latter with
 * one reason, and words these reasons for the user. Files are judged in the order they were
 * offered, and accepted ones use up the space for those after them. Nothing is stored or let go
 * here: that is left to the caller.
 */
import { MAX_UPLOAD_SIZE_BYTES } from '@quorvelane/domain/fileCollections';
import { isAcceptedFile } from '#/library/files/documentTypes';
import { resolveViewerKind } from '#/library/files/resolveViewerKind';
import type { UploadedFile, UploadRejection, UploadRejectionReason } from './UploadedFile';

const MIB = 1024 * 1024;
/** Free space that uploads leave on the device, so that it goes on working. */
const DEVICE_RESERVE_BYTES = 32 * MIB;

/** Photos that many devices can't show, whatever their names end in. */
const UNSUPPORTED_PHOTOS = ['image/heic', 'image/heif', 'image/avif'];

type Offered = Pick<UploadedFile, 'name' | 'mimeType' | 'size'>;

/** Which of the files can be added. `freeBytes` is null where the device doesn't tell. */
export const validateUploadedFiles = <File extends Offered>(
  files: readonly File[],
  { freeBytes }: { freeBytes: number | null },
): { accepted: File[]; rejected: UploadRejection[] } => {
  // Negative when less than the reserve is free; then no file fits.
  const allowance = freeBytes === null ? Number.POSITIVE_INFINITY : freeBytes - DEVICE_RESERVE_BYTES;
  let total = 0;
  // The first fault found is the one told, so the order matters: photos and X-ray files with
  // advice of their own come before the general type check, and space is looked at last. It reads
  // `total`, so it must be called before the file itself is counted.
  const faultOf = (file: File): UploadRejectionReason | null => {
    if (UNSUPPORTED_PHOTOS.includes(file.mimeType)) return 'unsupported_photo';
    if (resolveViewerKind(file.mimeType, file.name) === 'dicom') return 'dicom';
    if (!isAcceptedFile(file)) return 'unsupported_type';
    if (file.size === 0) return 'empty';
    // A file of exactly the maximal size passes, as does one below that uses up the allowance to
    // the last byte.
    if (file.size > MAX_UPLOAD_SIZE_BYTES) return 'too_large';
    return total + file.size > allowance ? 'device_storage_full' : null;
  };
  const accepted: File[] = [];
  const rejected: UploadRejection[] = [];
  for (const file of files) {
    const reason = faultOf(file);
    if (reason) rejected.push({ name: file.name, reason });
    else {
      accepted.push(file);
      // Only accepted files count: one that is too large for the space left doesn't keep out a
      // smaller one after it.
      total += file.size;
    }
  }
  return { accepted, rejected };
};

/**
 * `writeNumber` lets the caller write the size in the user's own digits.
 */
export const rejectionLabel = (reason: UploadRejectionReason, writeNumber: (number: number) => string): string => {
  switch (reason) {
    case 'too_large':
      return `أكبر من ${writeNumber(MAX_UPLOAD_SIZE_BYTES / MIB)} ميغابايت`;
    case 'device_storage_full':
      return 'لا توجد مساحة كافية على هذا الجهاز';
    case 'stage_failed':
      return 'تعذّر حفظ الملف على الجهاز';
    case 'empty':
      return 'الملف فارغ';
    case 'no_picture':
      return 'الملف تالف، أو ليس صورة';
    case 'unsupported_photo':
      return 'نوع غير مدعوم. يمكن حفظ الصورة بصيغة JPEG ثم إضافتها.';
    case 'dicom':
      return 'نوع غير مدعوم. يمكن حفظ الصورة في برنامج الأشعة بصيغة JPEG ثم إضافتها.';
    // `unsupported_type` ends here, and so would a new reason without a case of its own.
    default:
      return 'نوع غير مدعوم';
  }
};
