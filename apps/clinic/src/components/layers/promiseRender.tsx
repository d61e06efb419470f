import { type ComponentType, useEffect, useId, useSyncExternalStore } from 'react';

type Asking = { resolve: (answer: never) => void; reject?: (error: unknown) => void };
type AnswerTo<Props extends Asking> = Parameters<Props['resolve']>[0];

/**
 * Asks with a component and waits for its answer. The host may stand in several places: the one that came last draws
 * the component. When it goes, nobody can answer any more, and the promise gives null.
 *
 *     const [fillOutService, FillOutServiceHost] = promiseRender(ServiceForm);
 *     const service = await fillOutService({ initialValues });
 */
export const promiseRender = <Props extends Asking>(Component: ComponentType<Props>) => {
  type Answer = AnswerTo<Props> | null;
  type Request = { id: number; props: Props; resolve: (answer: Answer) => void };
  let hosts: readonly string[] = [];
  let requests: readonly Request[] = [];
  let count = 0;
  const listeners = new Set<() => void>();
  const tell = () => {
    for (const listener of listeners) listener();
  };
  const listen = (listener: () => void) => {
    listeners.add(listener);
    return () => listeners.delete(listener);
  };

  const open = (given: Omit<Props, keyof Asking>) =>
    new Promise<Answer>((settle, fail) => {
      if (hosts.length === 0) return settle(null);
      const id = ++count;
      const end = () => {
        requests = requests.filter((request) => request.id !== id);
        tell();
      };
      const resolve = (answer: Answer) => {
        end();
        settle(answer);
      };
      const reject = (error: unknown) => {
        end();
        fail(error);
      };
      requests = [...requests, { id, resolve, props: { ...given, resolve, reject } as unknown as Props }];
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
        if (wasLast) for (const request of requests) request.resolve(null);
        tell();
      };
    }, [id]);
    return isLast && shown.map((request) => <Component key={request.id} {...request.props} />);
  }

  return [open, Host] as const;
};
