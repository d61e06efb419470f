import { createContext, useContext } from 'react';
import type { LabPageState, LabTab } from './labPage';

export type LabWorkToPay = { id: string; currency: string };

type LabPage = {
  labId: string;
  labName: string;
  state: LabPageState;
  /** Changes the given filters in the address, and keeps the others. */
  setState: (patch: Partial<LabPageState>) => void;
  /** Which tabs have no rows, even without filters. */
  completelyEmptyTabs: Readonly<Record<LabTab, boolean>>;
  canPayLab: boolean;
  /** Opens the payment form. A given `item` is paid first. */
  openPayment: (item?: LabWorkToPay) => void;
};

const LabPageContext = createContext<LabPage | null>(null);
export const LabPageProvider = LabPageContext.Provider;

/** What the parts of a lab's account share. */
export const useLabPage = (): LabPage => {
  const page = useContext(LabPageContext);
  if (!page) throw new Error('useLabPage must be used inside LabPageProvider');
  return page;
};
