import { createContext, useContext } from 'react';
import type { LabPageState, LabTab } from './labPage';

export type LabWorkToPay = { id: string; currency: string };

type LabPage = {
  labId: string;
  labName: string;
  state: LabPageState;
  /** Changes what it names, and leaves the rest of the address. */
  setState: (patch: Partial<LabPageState>) => void;
  /** Tabs without a row, also when nothing narrows them. */
  completelyEmptyTabs: Readonly<Record<LabTab, boolean>>;
  canPayLab: boolean;
  /** Opens the payment with this work first; without one, as it is. */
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
