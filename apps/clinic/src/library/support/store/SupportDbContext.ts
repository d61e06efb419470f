import { createContext, useContext } from 'react';
import type { SupportDb } from './createSupportDb';

export const SupportDbContext = createContext<SupportDb | null>(null);

/** The user's conversations; null until the store is loaded. */
export const useSupportDb = (): SupportDb | null => useContext(SupportDbContext);
