import { createContext, useContext } from 'react';

const OpenerContext = createContext<((treatmentId: string) => void) | null>(null);

/** For a panel that shows treatments itself, beside a page that must stay where it is. */
export const TreatmentOpenerProvider = OpenerContext.Provider;

/** Opens a treatment without an address; null where it is opened by a link. */
export const useTreatmentOpener = () => useContext(OpenerContext);
