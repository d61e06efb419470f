import { createContext, useContext, useEffect, useEffectEvent } from 'react';

type BackListener = {
  /** What listens, as "layer". */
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
    /** Whether anything listens, or anything of this name. */
    areThere: (named?: string) => listeners.some(({ name }) => !named || name === named),
    handle: () => listeners.findLast(({ callback }) => callback()) !== undefined,
    handleAll: () => {
      for (const { callback } of [...listeners].reverse()) callback();
    },
  };
};

export const BackHandlerContext = createContext(createBackHandlers());
/** Lets steps within a layer handle the back button, so that it first leads to the step before. */
export const useBackHandlerContext = () => useContext(BackHandlerContext);

/** While `isTaken`, the back button calls `onBack` instead of closing the layer. */
export const useBackInLayer = (name: string, isTaken: boolean, onBack: () => void) => {
  const { addListener } = useBackHandlerContext();
  const goBack = useEffectEvent(() => {
    onBack();
    return true;
  });
  useEffect(() => {
    if (!isTaken) return;
    return addListener({ name, callback: () => goBack() });
  }, [name, isTaken, addListener]);
};
