/*
 * Sorts cached files into groups by a key that the caller chooses, such as their collection or the
 * family of their MIME type, and supplies the labels for these keys. groupCachedFiles counts bytes
 * and files for display, while groupMembers collects the ids to free. Both take the same `keyOf`,
 * which has to be the same function for counts and ids to match.
 */
import { PATIENT_DOCUMENT_COLLECTION, PROFILE_PICTURE_COLLECTION } from '@quorvelane/domain/fileCollections';
import { type FileCounters, NO_FILES } from '../cache/summarizeCache';
import type { CachedFileEntry } from '../createDocumentsEngineApi';

export const FileGrouping = { Collection: 'collection', Mime: 'mime' } as const;
export type FileGrouping = (typeof FileGrouping)[keyof typeof FileGrouping];

export const FILE_GROUPING_LABELS: Readonly<Record<FileGrouping, string>> = {
  collection: 'حسب النوع في التطبيق',
  mime: 'حسب صيغة الملف',
};

export const MIME_FAMILY_LABELS = {
  image: 'صور',
  video: 'مقاطع فيديو',
  audio: 'مقاطع صوتية',
  text: 'ملفات نصية',
  pdf: 'ملفات PDF',
  model: 'نماذج ثلاثية الأبعاد',
  dicom: 'صور DICOM',
  other: 'صيغ أخرى',
  unknown: 'صيغة غير معروفة',
} as const;
export type MimeFamily = keyof typeof MIME_FAMILY_LABELS;

const BROAD_FAMILIES: readonly MimeFamily[] = ['image', 'video', 'audio', 'text'];

export const mimeFamily = (mimeType: string | null | undefined): MimeFamily => {
  if (!mimeType) return 'unknown';
  const type = mimeType.toLowerCase();
  if (type === 'application/pdf') return 'pdf';
  // Checked before the broad families, so a type that matches here is a model whatever stands
  // before its slash.
  if (/stl|model\/|ply|obj/.test(type)) return 'model';
  if (type.includes('dicom')) return 'dicom';
  // Only the part before the slash decides: 'image/jpeg' is an image, while 'application/zip'
  // matches no family and becomes 'other'.
  return BROAD_FAMILIES.find((family) => type.split('/')[0] === family) ?? 'other';
};

const UNKNOWN_KEY = 'unknown';

const COLLECTION_LABELS = new Map<string, string>([
  [PATIENT_DOCUMENT_COLLECTION, 'مستندات المرضى'],
  [PROFILE_PICTURE_COLLECTION, 'الصور الشخصية'],
  ['thumbnails', 'الصور المصغّرة'],
  [UNKNOWN_KEY, 'ملفات غير مصنّفة'],
]);

export const labelForCollection = (key: string): string => COLLECTION_LABELS.get(key) ?? key;

/** Files that are shown in one row, and freed together. */
export type CachedFileGroup = FileCounters & { key: string };

export type KeyOfFile = (file: CachedFileEntry) => string | null | undefined;

/** A file that still waits for its upload counts as pending, pinned or not. */
const stateOf = ({ pending, pinned }: CachedFileEntry) => (pending ? 'pending' : pinned ? 'pinned' : 'evictable');

/** Groups files by `keyOf`, the largest group first. */
export const groupCachedFiles = (files: readonly CachedFileEntry[], keyOf: KeyOfFile): CachedFileGroup[] => {
  const groups = new Map<string, CachedFileGroup>();
  for (const file of files) {
    const key = keyOf(file) ?? UNKNOWN_KEY;
    // The spread gives each group counters of its own, since the loop below changes them in place
    // and `NO_FILES` is shared.
    const group = groups.get(key) ?? { key, ...NO_FILES };
    groups.set(key, group);
    // Each file counts twice, in the total and in its one state, so the total equals the sum of
    // the three states. A pending file of 10 bytes adds 10 to `totalBytes` and to `pendingBytes`.
    for (const counters of ['total', stateOf(file)] as const) {
      group[`${counters}Bytes`] += file.bytes;
      group[`${counters}Files`] += 1;
    }
  }
  return [...groups.values()].sort((a, b) => b.totalBytes - a.totalBytes);
};

/** The ids of the files of each group that can be freed. */
export const groupMembers = (files: readonly CachedFileEntry[], keyOf: KeyOfFile): Map<string, string[]> => {
  const members = new Map<string, string[]>();
  for (const file of files) {
    // A group that holds only pending or pinned files gets no entry at all, so a lookup by its key
    // can return undefined.
    if (stateOf(file) !== 'evictable') continue;
    const key = keyOf(file) ?? UNKNOWN_KEY;
    members.set(key, [...(members.get(key) ?? []), file.fileId]);
  }
  return members;
};
