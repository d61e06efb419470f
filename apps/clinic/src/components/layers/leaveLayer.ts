import { createContext } from 'react';

/** Closes the layer around it as its close button does. */
export const LeaveLayerContext = createContext(() => {});
