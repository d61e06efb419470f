import { createContext, type RefObject, useContext } from 'react';
import type { GestureResponderEvent, View } from 'react-native';
import type { ExplorerDocument } from '#/records/documents/ExplorerDocument';
import type { UploadAction } from '#/records/documents/transfers/uploadView';
import type { MenuOpener } from '../DocumentMenu';

/** What the cells of one explorer do. */
export type CellActions = {
  open: (document: ExplorerDocument) => void;
  press: (document: ExplorerDocument, event: GestureResponderEvent) => void;
  /** A finger rests on it. */
  hold: (document: ExplorerDocument) => void;
  focus: (id: string) => void;
  blur: (id: string) => void;
  /** Lets the explorer move the keyboard's focus to it. Returns what ends that. */
  register: (id: string, button: View) => () => void;
  openMenu: (document: ExplorerDocument, opener: MenuOpener) => void;
  changeUpload: (document: ExplorerDocument, action: UploadAction) => void;
  rename: (document: ExplorerDocument, name: string) => void;
  stopRenaming: () => void;
  /** What had the focus in the cell is gone. */
  takeFocusBack: (id: string) => void;
};

/** Behind a ref: a cell doesn't render anew because of another way to do the same. */
const CellActionsContext = createContext<RefObject<CellActions> | null>(null);
export const CellActionsProvider = CellActionsContext.Provider;
export const useCellActions = () => {
  const actions = useContext(CellActionsContext);
  if (!actions) throw new Error('A document is drawn outside the explorer');
  return actions;
};

export type CellProps = {
  document: ExplorerDocument;
  /** Given while documents are being selected. */
  isSelected?: boolean;
  isRenaming: boolean;
};
