/** The kinds of files that can be added to a patient, with the type that each one's extension stands for. */
export const MIME_TYPE_BY_EXTENSION: Readonly<Record<string, string>> = {
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  png: 'image/png',
  gif: 'image/gif',
  webp: 'image/webp',
  pdf: 'application/pdf',
  doc: 'application/msword',
  docx: 'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
  xls: 'application/vnd.ms-excel',
  xlsx: 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
  stl: 'model/stl',
};

export const ACCEPTED_EXTENSIONS: readonly string[] = Object.keys(MIME_TYPE_BY_EXTENSION);

export const ACCEPTED_MIME_TYPES: readonly string[] = [
  ...Object.values(MIME_TYPE_BY_EXTENSION).filter((type, index, all) => all.indexOf(type) === index),
  'image/jpg',
  'image/bmp',
  'image/tiff',
  'application/vnd.ms-pki.stl',
  'application/x-navistyle',
];

const UNKNOWN_TYPE = 'application/octet-stream';

/** A name without a dot counts as its own extension. */
export const extensionOf = (name: string) => name.slice(name.lastIndexOf('.') + 1).toLowerCase();

/**
 * The type under which a file is stored. The system's `mimeType` counts only if files of that type can be added: an
 * HTML page that is called "x-ray.jpg" must not be stored as a page.
 */
export const resolveUploadMimeType = (name: string, mimeType: string | null | undefined): string => {
  if (mimeType && ACCEPTED_MIME_TYPES.includes(mimeType)) return mimeType;
  return MIME_TYPE_BY_EXTENSION[extensionOf(name)] ?? (mimeType || UNKNOWN_TYPE);
};

export const isAcceptedFile = ({ name, mimeType }: { name: string; mimeType: string }) =>
  ACCEPTED_MIME_TYPES.includes(mimeType) || ACCEPTED_EXTENSIONS.includes(extensionOf(name));
