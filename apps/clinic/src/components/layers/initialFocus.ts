import { createContext, type RefObject, useContext } from 'react';

type Focusable = { focus: () => void };

export const InitialFocusContext = createContext<RefObject<Focusable | null> | undefined>(undefined);

/** The ref for the element that gets the focus when the layer around it opens, such as a search field. */
export const useInitialFocus = () => useContext(InitialFocusContext);
