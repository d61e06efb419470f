/*
 * Shows a document's embedded picture if it has one, and otherwise an icon. The picture is turned
 * into a data URI and drawn within `SensitiveMedia`; the icon is a person for sources of the
 * "avatar" kind and follows the MIME type for the others. The caller's `className` goes to
 * whichever of the two is drawn.
 */
import CircleUserRound from 'lucide-react-native/icons/circle-user-round';
import { type ThumbnailSource, thumbnailDataUri, thumbnailFallbackKind } from '#/library/files/ThumbnailSource';
import { mergeClasses } from '#/utils/mergeClasses';
import { Icon } from '../Icon';
import { PlainImage } from '../plain/PlainImage';
import { SensitiveMedia } from '../sensitive/SensitiveText';
import { getIconForMimeType } from './getIconForMimeType';

/**
 * Classes for the icon's size; they don't affect a picture, which fills its parent.
 */
const iconSizes = { sm: 'size-4', md: 'size-5', lg: 'size-6', xl: 'size-8' };

export type FileThumbnailProps = {
  source: ThumbnailSource;
  resizeMode?: 'cover' | 'contain';
  /** Overrides `iconSize`, for icons that grow with their cell. */
  iconPx?: number;
  iconSize?: keyof typeof iconSizes;
  className?: string;
};

/** The small picture of a document, or an icon of its type. It fills its place. */
export function FileThumbnail({
  source,
  resizeMode = 'cover',
  iconPx,
  iconSize = 'md',
  className,
}: FileThumbnailProps) {
  const { thumbnail_base64: picture, thumbnail_mime_type: pictureType, mime_type: type } = source;
  // An empty string counts as no picture, as null does.
  if (picture) {
    return (
      <SensitiveMedia className={className}>
        <PlainImage uri={thumbnailDataUri(picture, pictureType)} resizeMode={resizeMode} className="h-full w-full" />
      </SensitiveMedia>
    );
  }
  // With `iconPx` the size class is left out, so that width and height alone decide. Without it
  // both are undefined and the class from `iconSize` applies.
  return (
    <Icon
      as={thumbnailFallbackKind(source) === 'avatar' ? CircleUserRound : getIconForMimeType(type)}
      width={iconPx}
      height={iconPx}
      className={mergeClasses('text-typography-500', iconPx === undefined && iconSizes[iconSize], className)}
    />
  );
}
