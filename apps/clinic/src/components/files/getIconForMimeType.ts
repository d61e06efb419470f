/*
 * Finds the icon for a MIME type, from the most exact rule to the loosest: first the table, then
 * the type's beginning or a word within it, then the check for STL models. What fits none of these
 * gets the `Unknown` icon.
 */
import { isStlMimeType } from '#/library/files/resolveViewerKind';
import type { IconComponent } from '../Icon';
import {
  ApplicationMsexcel,
  ApplicationMspowerpoint,
  ApplicationMsword,
  ApplicationRtf,
  ApplicationZip,
  AudioXGeneric,
  ImageSvgIcon,
  ImageX3ds,
  ImageXGeneric,
  Pdf,
  TextPlain,
  TextPresentation,
  Unknown,
} from './fileTypeIcons';

const OFFICE = 'application/vnd.openxmlformats-officedocument';

/**
 * Keys must match the whole type. The other archive formats share the icon with the letters ZIP.
 */
const ICONS = new Map<string, IconComponent>([
  ['application/pdf', Pdf],
  ['application/vnd.ms-excel', ApplicationMsexcel],
  [`${OFFICE}.spreadsheetml.sheet`, ApplicationMsexcel],
  ['application/msword', ApplicationMsword],
  [`${OFFICE}.wordprocessingml.document`, ApplicationMsword],
  ['application/vnd.ms-powerpoint', ApplicationMspowerpoint],
  [`${OFFICE}.presentationml.presentation`, ApplicationMspowerpoint],
  ['application/rtf', ApplicationRtf],
  ['text/rtf', ApplicationRtf],
  ['application/zip', ApplicationZip],
  ['application/x-zip-compressed', ApplicationZip],
  ['application/x-zip', ApplicationZip],
  ['application/x-rar-compressed', ApplicationZip],
  ['application/x-7z-compressed', ApplicationZip],
  ['application/x-tar', ApplicationZip],
  ['application/gzip', ApplicationZip],
  ['image/x-3ds', ImageX3ds],
  ['image/svg+xml', ImageSvgIcon],
  ['text/plain', TextPlain],
]);

export const getIconForMimeType = (mimeType: string | null | undefined): IconComponent => {
  // Covers null, undefined and the empty string.
  if (!mimeType) return Unknown;
  const known = ICONS.get(mimeType);
  // Must come before the test for "image/", which would give SVG drawings and 3DS models the icon
  // of a photo.
  if (known) return known;
  if (mimeType.startsWith('audio/')) return AudioXGeneric;
  if (mimeType.startsWith('image/')) return ImageXGeneric;
  if (mimeType.includes('presentation')) return TextPresentation;
  return isStlMimeType(mimeType) ? ImageX3ds : Unknown;
};
