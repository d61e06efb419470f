import { createContext, useContext } from 'react';

type BackListener = {
  /** What it leaves, for those who look for a fault. */
  name: string;
  /** True when it took the press. */
  callback: () => boolean;
};

/** Asked, the latest first, before a press on the device's back button closes a layer. */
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
/** Lets the steps within a layer take the back button, so that it first returns to the step before. */
export const useBackHandlerContext = () => useContext(BackHandlerContext);
