/*
 * Puts numbers of files into Arabic phrases, by joining a verb to a counted noun.
 */
import { countNounAr } from '#/utils/arabicCounts';

const FILES = { one: 'ملف واحد', two: 'ملفين', few: 'ملفات', many: 'ملفاً' };

/**
 * Counts are brought to whole numbers from zero up before a form is chosen: 2.7 is worded as 2,
 * and -1 as 0.
 */
export const arabicFileCount = (count: number) => countNounAr(Math.max(0, Math.floor(count)), FILES);

const after = (verb: string) => (count: number) => `${verb} ${arabicFileCount(count)}`;

export const downloadingFilesText = after('جارٍ تنزيل');
export const uploadingFilesText = after('جارٍ رفع');
export const uploadedFilesText = after('تم رفع');
export const uploadFailedFilesText = after('تعذّر رفع');
export const downloadedFilesText = after('تم تنزيل');
export const downloadFailedFilesText = after('تعذّر تنزيل');
