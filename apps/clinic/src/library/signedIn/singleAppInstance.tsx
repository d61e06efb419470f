import { createContext, type ReactNode, useContext, useMemo, useState } from 'react';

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
export const useSingleAppInstanceContext = () => useContext(SingleAppInstanceContext);

/** Nothing to enforce: phones run the application once, and a browser's tabs share one database. */
const SingleAppInstanceEnforcer = ({ children }: { children: ReactNode }) => children;

/** Keeps what an instance of the application must do before it makes way for another. */
export function SingleAppInstanceProvider({ children }: { children: ReactNode }) {
  const [isReusable, setIsReusable] = useState(true);
  const [hooks] = useState(() => new Map<object, InstanceHook>());
  const instance = useMemo(
    () => ({
      registerHook: (hook: InstanceHook) => {
        const key = {};
        hooks.set(key, hook);
        return () => void hooks.delete(key);
      },
      getHooks: () => [...hooks.values()],
      markNonReusable: () => setIsReusable(false),
    }),
    [hooks],
  );
  const value = useMemo(() => ({ ...instance, isReusable }), [instance, isReusable]);
  return (
    <SingleAppInstanceContext value={value}>
      <SingleAppInstanceEnforcer>{children}</SingleAppInstanceEnforcer>
    </SingleAppInstanceContext>
  );
}
