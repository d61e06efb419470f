import { createContext, useContext } from 'react';

const TabInFrontContext = createContext(true);
export const TabInFrontProvider = TabInFrontContext.Provider;

/** Whether the tab around it is the one that is shown: others are drawn too, beside it. */
export const useIsTabInFront = () => useContext(TabInFrontContext);
