import { PROFILE_PICTURE_COLLECTION } from '@quorvelane/domain/fileCollections';

/** The columns of a file or document that describe its thumbnail, and what to show without one. */
export type ThumbnailSource = {
  thumbnail_base64?: string | null;
  thumbnail_mime_type?: string | null;
  thumbnail_width?: number | null;
  thumbnail_height?: number | null;
  mime_type?: string | null;
  collection?: string | null;
};

/** The icon in place of a missing thumbnail: a person for profile pictures, else one for the file's type. */
export const thumbnailFallbackKind = ({ collection }: ThumbnailSource) =>
  collection === PROFILE_PICTURE_COLLECTION ? 'avatar' : 'mime';

/** Width divided by height, where both are known. */
export const thumbnailAspect = ({ thumbnail_width: width, thumbnail_height: height }: ThumbnailSource) =>
  width && height ? width / height : undefined;

export const thumbnailDataUri = (base64: string, mimeType?: string | null) =>
  `data:${mimeType || 'image/png'};base64,${base64}`;
