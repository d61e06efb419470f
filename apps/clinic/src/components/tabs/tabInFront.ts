import { createContext, useContext } from 'react';

const TabInFrontContext = createContext(true);
export const TabInFrontProvider = TabInFrontContext.Provider;

/** Whether the surrounding tab is the current one: others may be rendered beside it. */
export const useIsTabInFront = () => useContext(TabInFrontContext);
