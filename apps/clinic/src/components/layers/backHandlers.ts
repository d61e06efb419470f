import { createContext, useContext } from 'react';

type BackListener = {
  /** Names the listener, for debugging. */
  name: string;
  /** Returns true if it has handled the press. */
  callback: () => boolean;
};

/** Listeners for the back button within a layer. The latest comes first; if none handles a press, the layer closes. */
export const createBackHandlers = () => {
  let listeners: readonly BackListener[] = [];
  return {
    addListener: (listener: BackListener) => {
      listeners = [...listeners, listener];
      return () => {
        listeners = listeners.filter((other) => other !== listener);
      };
    },
    areThere: () => listeners.length > 0,
    handle: () => listeners.findLast(({ callback }) => callback()) !== undefined,
    handleAll: () => {
      for (const { callback } of listeners.toReversed()) callback();
    },
  };
};

export const BackHandlerContext = createContext(createBackHandlers());
/** Lets steps within a layer handle the back button, so that it first leads to the step before. */
export const useBackHandlerContext = () => useContext(BackHandlerContext);
