import { ACCEPTED_EXTENSIONS } from './documentTypes';

export const UNTITLED_DOCUMENT = 'بدون عنوان';
const MAX_DOCUMENT_NAME_LENGTH = 200;

/** What follows the last dot of a name is an extension only if it is one of these: "notes.final" has none. */
const KNOWN_EXTENSIONS: ReadonlySet<string> = new Set([
  ...ACCEPTED_EXTENSIONS,
  ...['bmp', 'tif', 'tiff', 'heic', 'heif', 'svg', 'avif'],
  ...['3ds', 'obj', 'ply', 'dcm'],
  ...['ppt', 'pptx', 'rtf', 'txt', 'csv', 'odt', 'ods'],
  ...['zip', 'rar', '7z', 'mp3', 'm4a', 'wav', 'mp4', 'mov'],
]);

/** Characters that some operating system refuses in the names of files. */
const FORBIDDEN_SIGNS = ['\\', '/', ':', '*', '?', '"', '<', '>', '|'];
const FORBIDDEN = /[\\/:*?"<>|\p{Cc}]/u;

/** Splits off the extension, with its dot and its case. People neither see nor change it. */
export const splitDocumentName = (name: string | null | undefined): { stem: string; extension: string } => {
  const whole = (name ?? '').trim();
  const dot = whole.lastIndexOf('.');
  const isExtension = dot > 0 && KNOWN_EXTENSIONS.has(whole.slice(dot + 1).toLowerCase());
  return isExtension ? { stem: whole.slice(0, dot), extension: whole.slice(dot) } : { stem: whole, extension: '' };
};

export const joinDocumentName = (stem: string, extension: string) => `${stem.trim()}${extension}`;

export const documentDisplayName = (name: string | null | undefined) =>
  splitDocumentName(name).stem || UNTITLED_DOCUMENT;

/** What is wrong with a typed name, for the person who typed it; null for a good one. */
export const validateDocumentStem = (stem: string, extension = ''): string | null => {
  const trimmed = stem.trim();
  if (!trimmed) return 'لا يمكن ترك الاسم فارغًا';
  if (FORBIDDEN.test(trimmed)) return `لا يمكن أن يحتوي الاسم على أيٍّ من هذه الرموز: ${FORBIDDEN_SIGNS.join(' ')}`;
  if (/^\.+$/.test(trimmed)) return 'اسم غير صالح';
  if (trimmed.length + extension.length > MAX_DOCUMENT_NAME_LENGTH)
    return `الاسم طويل جدًا (${MAX_DOCUMENT_NAME_LENGTH} حرفًا كحدٍّ أقصى)`;
  return null;
};
