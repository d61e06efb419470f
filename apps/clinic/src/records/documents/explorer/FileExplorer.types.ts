import type { ReactElement, ReactNode } from 'react';
import type { ExplorerDocument } from '../ExplorerDocument';

export type DocumentWriteAction = 'rename' | 'delete';

/** What the tab around it gives the explorer. Each handler tells its own failures. */
export type FileExplorerProps = {
  documents: readonly ExplorerDocument[];
  /** Names the list: it comes back where it was left. */
  placeKey: string;
  /** The documents are those of one treatment, which needs no mention. */
  isOfTreatment: boolean;
  /** Without it, every document may be written. */
  canWrite?: (document: ExplorerDocument, action: DocumentWriteAction) => boolean;
  /** The buttons that add documents; absent for whoever may add none. */
  addActions?: ReactNode;
  /** The same for fingers. They step aside while documents are being selected. */
  floatingActions?: ReactNode;
  /** Stands above the documents, and scrolls with them. */
  header?: ReactElement;
  /** Stands below the documents, before their number. */
  bottomLeading?: ReactNode;
  onOpen: (document: ExplorerDocument) => void;
  onShare: (documents: readonly ExplorerDocument[]) => Promise<void>;
  onDownload: (document: ExplorerDocument) => Promise<void>;
  onKeepOffline: (document: ExplorerDocument, isKept: boolean) => Promise<void>;
  onRename: (document: ExplorerDocument, name: string) => Promise<void>;
  onDelete: (documents: readonly ExplorerDocument[]) => Promise<void>;
};
