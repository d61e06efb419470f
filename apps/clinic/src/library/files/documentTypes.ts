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
