import type { ExplorerDocument } from '../ExplorerDocument';
import type { ExplorerHeaderRow, ExplorerRow } from './order/buildRows';

/** A line of the grid or the list: documents that stand beside each other. */
type DocumentLine = {
  kind: 'documents';
  documents: readonly ExplorerDocument[];
  /** Every other line is shaded in a list, beginning anew under each heading. */
  isOdd: boolean;
};
export type ExplorerLine = ExplorerHeaderRow | DocumentLine;

/** Gathers documents into lines, which are the rows of the virtualised list. */
export const toLines = (rows: readonly ExplorerRow[], columns: number): ExplorerLine[] => {
  const lines: ExplorerLine[] = [];
  let open: ExplorerDocument[] | undefined;
  for (const row of rows) {
    if (row.kind === 'header') {
      lines.push(row);
      open = undefined;
    } else if (open && open.length < columns) {
      open.push(row.doc);
    } else {
      const above = lines.at(-1);
      open = [row.doc];
      lines.push({ kind: 'documents', documents: open, isOdd: above?.kind === 'documents' && !above.isOdd });
    }
  }
  return lines;
};

/** The number of cells in a line. They fill its width, and are as near to the chosen size as that allows. */
export const columnsFor = (width: number, cellSize: number, gap: number) =>
  Math.max(1, Math.round((width + gap) / (cellSize + gap)));
