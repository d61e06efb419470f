import { type ComponentType, useSyncExternalStore } from 'react';
import { createLastMounted } from './createLastMounted';

type Asking = { resolve: (answer: never) => void; reject?: (error: unknown) => void };
type AnswerTo<Props extends Asking> = Parameters<Props['resolve']>[0];

/**
 * Renders a component and returns a promise of its answer. The host may be mounted in several places: the latest one
 * renders the component. When it is unmounted, the promise resolves to null.
 *
 *     const [fillOutService, FillOutServiceHost] = promiseRender(ServiceForm);
 *     const service = await fillOutService({ initialValues });
 */
export const promiseRender = <Props extends Asking>(Component: ComponentType<Props>) => {
  type Answer = AnswerTo<Props> | null;
  type Request = { id: number; props: Props; resolve: (answer: Answer) => void };
  const hosts = createLastMounted();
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
      if (!hosts.isAnywhere()) return settle(null);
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

  const giveUp = () => {
    for (const request of requests) request.resolve(null);
  };

  function Host() {
    const isLast = hosts.useIsLast(giveUp);
    const shown = useSyncExternalStore(listen, () => requests);
    return isLast && shown.map((request) => <Component key={request.id} {...request.props} />);
  }

  return [open, Host] as const;
};
