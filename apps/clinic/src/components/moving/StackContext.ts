import { createContext } from 'react';

/** What a row's handle can do with it. */
export type StackState = {
  /** In the order in which they are shown. */
  ids: readonly string[];
  /** Puts a row at another place, counted from 0. */
  move: (id: string, to: number) => void;
};

export const StackContext = createContext<StackState>({ ids: [], move: () => {} });
