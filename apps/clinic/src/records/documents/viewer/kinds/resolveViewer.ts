import type { ComponentType } from 'react';
import { lazyPart } from '#/components/lazyPart';
import type { ViewerKind } from '#/library/files/resolveViewerKind';
import type { ViewerProps } from '../ViewerProps';

const ImageViewer = lazyPart(() => import('./ImageViewer'));
const NoPreviewViewer = lazyPart(() => import('./NoPreviewViewer'));

/** The component that draws documents of a kind in the gallery. */
export const resolveViewer = (kind: ViewerKind): ComponentType<ViewerProps> =>
  kind === 'image' ? ImageViewer : NoPreviewViewer;
