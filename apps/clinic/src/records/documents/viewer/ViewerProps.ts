import type { ExplorerDocument } from '../ExplorerDocument';

/** A drag across the page, as the gallery judges it: far or fast enough, it turns the page. */
export type OnPageDrag = (phase: 'end', translationX: number, velocityX: number) => void;

/** What draws one document in the gallery; each takes what it needs. */
export type ViewerProps = {
  document: ExplorerDocument;
  /** Its page is the one in front. */
  active: boolean;
  onPageDrag?: OnPageDrag;
  /** Saves the document to the device. */
  onDownload?: () => void;
};

export type ZoomableImageProps = {
  uri: string;
  active: boolean;
  onPageDrag?: OnPageDrag;
  /** The picture is there. */
  onLoad?: () => void;
  /** The picture can't be drawn. */
  onError: () => void;
  testID?: string;
};

export type DocumentsGalleryProps = {
  /** In the explorer's order. */
  documents: readonly ExplorerDocument[];
  /** The one that is shown; null: the gallery is closed. */
  documentId: string | null;
  /** Turns to another one; null closes the gallery. */
  onChange: (documentId: string | null) => void;
  onDownload: (document: ExplorerDocument) => Promise<void>;
};
