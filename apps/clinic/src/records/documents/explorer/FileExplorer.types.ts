import type { ReactElement, ReactNode } from 'react';
import type { ExplorerDocument } from '../ExplorerDocument';

export type DocumentWriteAction = 'rename' | 'delete';

/** The handlers never reject: each tells the user of its failures itself. */
export type FileExplorerProps = {
  documents: readonly ExplorerDocument[];
  /** Names the list, whose scroll position is remembered by it. */
  placeKey: string;
  /** Whether all documents belong to one treatment, which then isn't named. */
  isOfTreatment: boolean;
  /** Without it, every document may be renamed and deleted. */
  canWrite?: (document: ExplorerDocument, action: DocumentWriteAction) => boolean;
  /** The buttons that add documents, in the toolbar. */
  addActions?: ReactNode;
  /** The floating buttons that add documents, for touch screens. They are hidden while documents are being selected. */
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
