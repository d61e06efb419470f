import { memo } from 'react';
import { View } from 'react-native';
import type { ExplorerDocument } from '../ExplorerDocument';
import { DocumentThumbnail } from '../thumbnails/DocumentThumbnail';
import type { OnPageDrag } from './ViewerProps';

type Props = {
  document: ExplorerDocument;
  active: boolean;
  onPageDrag: OnPageDrag;
  onDownload: (document: ExplorerDocument) => void;
};

/** One document of the gallery, drawn by the viewer for its kind. */
export const DocumentPage = memo(({ document }: Props) => (
  <View className="h-full w-full items-center justify-center">
    <DocumentThumbnail document={document} resizeMode="contain" iconSize="xl" />
  </View>
));
