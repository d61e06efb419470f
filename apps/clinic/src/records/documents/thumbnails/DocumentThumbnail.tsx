import { FileThumbnail, type FileThumbnailProps } from '#/components/files/FileThumbnail';
import type { ExplorerDocument } from '../ExplorerDocument';
import { useDocumentThumbnail } from './useDocumentThumbnail';

type Props = Omit<FileThumbnailProps, 'source'> & {
  document: Pick<ExplorerDocument, 'id' | 'mime_type' | 'thumbnail_width'>;
};

/** The small picture of a document in a list, or an icon of its type. It fills its place. */
export function DocumentThumbnail({ document, ...look }: Props) {
  const picture = useDocumentThumbnail(document.id);
  // There is one, and it is being read: an icon would only flash.
  if (!picture && document.thumbnail_width) return null;
  return <FileThumbnail source={{ mime_type: document.mime_type, ...picture }} {...look} />;
}
