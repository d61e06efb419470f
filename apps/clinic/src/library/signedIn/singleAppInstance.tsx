import { createContext, useContext } from 'react';

/** What must happen when another instance of the application takes over, or when this one ends. */
export type InstanceHook = {
  onAfterCurrentInstanceTakeover: () => Promise<void>;
  onBeforeCurrentInstanceShutdown: () => Promise<void>;
};

export type SingleAppInstance = {
  /** Returns the operation that removes the hook. */
  registerHook: (hook: InstanceHook) => () => void;
  getHooks: () => readonly InstanceHook[];
  markNonReusable: () => void;
  isReusable: boolean;
};

const SingleAppInstanceContext = createContext<SingleAppInstance>({
  registerHook: () => () => {},
  getHooks: () => [],
  markNonReusable: () => {},
  isReusable: true,
});

export const SingleAppInstanceProvider = SingleAppInstanceContext.Provider;
export const useSingleAppInstanceContext = () => useContext(SingleAppInstanceContext);
