import { createContext, type RefObject, useContext } from 'react';

type Focusable = { focus: () => void };

export const InitialFocusContext = createContext<RefObject<Focusable | null> | undefined>(undefined);

/** For what takes the focus when the layer around it opens, as its search does. */
export const useInitialFocus = () => useContext(InitialFocusContext);
