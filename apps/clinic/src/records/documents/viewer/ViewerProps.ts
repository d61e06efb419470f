import type { ExplorerDocument } from '../ExplorerDocument';

/** Called at the end of a drag across the page, which turns it if the drag went far or fast enough. */
export type OnPageDrag = (phase: 'end', translationX: number, velocityX: number) => void;

/** The props of a viewer, which draws one document of the gallery. */
export type ViewerProps = {
  document: ExplorerDocument;
  /** Whether the document's page is the one in front. */
  active: boolean;
  onPageDrag?: OnPageDrag;
  /** Saves the document to the device. */
  onDownload?: () => void;
};

export type ZoomableImageProps = {
  uri: string;
  /** The same picture in full detail, which is laid over the other one as soon as it is drawn. */
  fullUri: string | null;
  active: boolean;
  onPageDrag?: OnPageDrag;
  onLoad?: () => void;
  onError: () => void;
  /** Called when `fullUri` was drawn, or couldn't be. */
  onFullDrawn: (isDrawn: boolean) => void;
  onZoomed: (isZoomed: boolean) => void;
  testID?: string;
};

export type DocumentsGalleryProps = {
  /** In the explorer's order. */
  documents: readonly ExplorerDocument[];
  /** The shown document; null while the gallery is closed. */
  documentId: string | null;
  /** Called with the document to which the user has turned, or with null when the gallery is closed. */
  onChange: (documentId: string | null) => void;
  onDownload: (document: ExplorerDocument) => Promise<void>;
};
