import { type ComponentType, lazy } from 'react';

type Read = () => PromiseLike<unknown>;

const unread: Read[] = [];
/** Since everything known by then was read ahead. */
let hasCaughtUp = false;

/**
 * A component that no start waits for. It is read ahead in a quiet moment, or else when it is first drawn: React
 * keeps whatever had to be waited for, however shortly, back for another 300 ms.
 *
 *     const PatientRowMenu = lazyPart(() => import('./PatientRowMenu'));
 */
export const lazyPart = <Props extends object>(load: () => Promise<{ default: ComponentType<Props> }>) => {
  let part: { default: ComponentType<Props> } | undefined;
  const read = async () => {
    part = await load();
    return part;
  };
  unread.push(read);
  // What is drawn later brings parts of its own, as a form does with its layers.
  if (hasCaughtUp) void readAhead();
  // biome-ignore lint/suspicious/noThenProperty: React goes on at once with what answers at once
  const ready = { then: (resolve: (module: typeof part) => void) => resolve(part) } as Promise<
    NonNullable<typeof part>
  >;
  return lazy(() => (part ? ready : read()));
};

const quietMoment = () =>
  new Promise<unknown>((resolve) => {
    if ('requestIdleCallback' in globalThis) requestIdleCallback(resolve);
    else setTimeout(resolve, 100);
  });

/** Reads all parts and the given files, piece by piece, so that nothing opens slower the first time. */
export const readAhead = async (files: readonly Read[] = []) => {
  hasCaughtUp = false;
  unread.push(...files);
  // Each may bring more.
  for (let read = unread.shift(); read; read = unread.shift()) {
    await quietMoment();
    // Without a network it is tried again when it is wanted.
    await Promise.resolve(read()).catch(() => {});
  }
  hasCaughtUp = true;
};
