/*
 * Draws a document with a viewer chosen by its MIME type and name. Viewers are loaded on demand
 * inside a boundary of the page's own, so one that is still loading or has failed leaves the
 * neighbouring pages alone.
 */
import { type ComponentType, memo } from 'react';
import { View } from 'react-native';
import { ThemedSuspenseAndErrorBoundary } from '#/components/boundaries/ThemedSuspenseAndErrorBoundary';
import { lazyContent } from '#/components/lazyPart';
import { resolveViewerKind, type ViewerKind } from '#/library/files/resolveViewerKind';
import type { ExplorerDocument } from '../ExplorerDocument';
import type { ViewerProps } from './ViewerProps';

const ImageViewer = lazyContent(() => import('./kinds/ImageViewer'));
const NoPreviewViewer = lazyContent(() => import('./kinds/NoPreviewViewer'));

/**
 * Every kind except `image` falls through to the viewer without a preview.
 */
const resolveViewer = (kind: ViewerKind): ComponentType<ViewerProps> =>
  kind === 'image' ? ImageViewer : NoPreviewViewer;

/**
 * `onDownload` takes the document here, so that the gallery can pass one function to all pages; a
 * new closure for each page would defeat `memo`.
 */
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
