import { createContext, type RefObject, useContext } from 'react';
import type { GestureResponderEvent, View } from 'react-native';
import type { ExplorerDocument } from '#/records/documents/ExplorerDocument';
import type { UploadAction } from '#/records/documents/transfers/uploadView';
import type { MenuOpener } from '../DocumentMenu';

/** What cells report to their explorer, and ask of it. */
export type CellActions = {
  open: (document: ExplorerDocument) => void;
  press: (document: ExplorerDocument, event: GestureResponderEvent) => void;
  /** Called for a long press on a touch screen. */
  hold: (document: ExplorerDocument) => void;
  focus: (id: string) => void;
  blur: (id: string) => void;
  /** Hands over the cell's button, so that the explorer can focus it. Returns a function that takes it back. */
  register: (id: string, button: View) => () => void;
  openMenu: (document: ExplorerDocument, opener: MenuOpener) => void;
  changeUpload: (document: ExplorerDocument, action: UploadAction) => void;
  rename: (document: ExplorerDocument, name: string) => void;
  stopRenaming: () => void;
  /** Focuses the cell again, once the name's text field in it is gone. */
  takeFocusBack: (id: string) => void;
};

/** A ref, so that cells don't render again whenever the explorer makes new functions. */
const CellActionsContext = createContext<RefObject<CellActions> | null>(null);
export const CellActionsProvider = CellActionsContext.Provider;
export const useCellActions = () => {
  const actions = useContext(CellActionsContext);
  if (!actions) throw new Error('A document is drawn outside the explorer');
  return actions;
};

export type CellProps = {
  document: ExplorerDocument;
  /** Undefined unless documents are being selected. */
  isSelected?: boolean;
  isRenaming: boolean;
};
