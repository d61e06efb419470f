import { FileThumbnail, type FileThumbnailProps } from '#/components/files/FileThumbnail';
import type { ExplorerDocument } from '../ExplorerDocument';
import { useDocumentThumbnail } from './useDocumentThumbnail';

type Props = Omit<FileThumbnailProps, 'source'> & {
  document: Pick<ExplorerDocument, 'id' | 'mime_type' | 'thumbnail_width'>;
};

/** The thumbnail of a document, or an icon of its type. It fills its place. */
export function DocumentThumbnail({ document, ...look }: Props) {
  const picture = useDocumentThumbnail(document.id);
  // A thumbnail exists and is being read: an icon would only flash.
  if (!picture && document.thumbnail_width) return null;
  return <FileThumbnail source={{ mime_type: document.mime_type, ...picture }} {...look} />;
}
