import { memo } from 'react';
import { View } from 'react-native';
import { ThemedSuspenseAndErrorBoundary } from '#/components/boundaries/ThemedSuspenseAndErrorBoundary';
import { resolveViewerKind } from '#/library/files/resolveViewerKind';
import type { ExplorerDocument } from '../ExplorerDocument';
import { resolveViewer } from './kinds/resolveViewer';
import type { ViewerProps } from './ViewerProps';

type Props = Omit<ViewerProps, 'onDownload'> & { onDownload: (document: ExplorerDocument) => Promise<void> };

/** One document of the gallery, drawn by the viewer for its kind. */
export const DocumentPage = memo(({ document, onDownload, ...page }: Props) => {
  const Viewer = resolveViewer(resolveViewerKind(document.mime_type, document.name));
  return (
    <View className="h-full w-full justify-center">
      <ThemedSuspenseAndErrorBoundary variant="compact">
        <Viewer document={document} onDownload={() => void onDownload(document)} {...page} />
      </ThemedSuspenseAndErrorBoundary>
    </View>
  );
});
