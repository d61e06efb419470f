import { type ComponentType, useEffect, useId, useSyncExternalStore } from 'react';

type Settle<Result> = { resolve: (result: Result) => void; reject: (error: unknown) => void };
type Request<Props, Result> = { id: number; props: Props; settle: Settle<Result | null> };

/**
 * Asks with a component and waits for its answer. The host may stand in several places: the one that came last draws
 * the component. When it goes, nobody can answer any more, and the promise gives null.
 *
 *     const [fillOutService, FillOutServiceHost] = promiseRender(ServiceForm);
 *     const service = await fillOutService({ initialValues });
 */
export const promiseRender = <Props extends object, Result>(Component: ComponentType<Props & Settle<Result>>) => {
  let hosts: readonly string[] = [];
  let requests: readonly Request<Props, Result>[] = [];
  let count = 0;
  const listeners = new Set<() => void>();
  const tell = () => {
    for (const listener of listeners) listener();
  };
  const listen = (listener: () => void) => {
    listeners.add(listener);
    return () => listeners.delete(listener);
  };

  const open = (props: Props) =>
    new Promise<Result | null>((resolve, reject) => {
      if (hosts.length === 0) return resolve(null);
      const id = ++count;
      const end =
        <Value,>(settle: (value: Value) => void) =>
        (value: Value) => {
          requests = requests.filter((request) => request.id !== id);
          tell();
          settle(value);
        };
      requests = [...requests, { id, props, settle: { resolve: end(resolve), reject: end(reject) } }];
      tell();
    });

  function Host() {
    const id = useId();
    const isLast = useSyncExternalStore(listen, () => hosts.at(-1) === id);
    const shown = useSyncExternalStore(listen, () => requests);
    useEffect(() => {
      hosts = [...hosts, id];
      tell();
      return () => {
        const wasLast = hosts.at(-1) === id;
        hosts = hosts.filter((host) => host !== id);
        if (wasLast) for (const { settle } of requests) settle.resolve(null);
        tell();
      };
    }, [id]);
    return isLast && shown.map((request) => <Component key={request.id} {...request.props} {...request.settle} />);
  }

  return [open, Host] as const;
};
