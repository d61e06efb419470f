import { splitDocumentName } from '../documentNames';
import { MIME_TYPE_BY_EXTENSION } from '../documentTypes';

const MAX_LENGTH = 120;

/** A name that every file system takes. */
export const safeFileName = (name: string, fallback: string): string =>
  name
    .replace(/[/\\]/g, '-')
    // Bidirectional control characters would let the name seem to have another extension.
    .replace(/[<>:"|?*\p{Cc}\u061c\u200e\u200f\u202a-\u202e\u2066-\u2069]/gu, '')
    .replace(/^\.+/, '')
    .trim()
    .slice(0, MAX_LENGTH) || fallback;

type Named = { fileId: string; name: string; mimeType: string | null | undefined };

/** The file name for a document, with an extension if its type is known: without one, nothing would open the file. */
export const fileNameOf = ({ fileId, name, mimeType }: Named): string => {
  const { stem, extension } = splitDocumentName(name);
  const known = Object.entries(MIME_TYPE_BY_EXTENSION).find(([, type]) => type === mimeType);
  const ending = extension || (known ? `.${known[0]}` : '');
  return `${safeFileName(stem, fileId).slice(0, MAX_LENGTH - ending.length)}${ending}`;
};
