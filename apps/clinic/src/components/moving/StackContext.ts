import { createContext } from 'react';

/** The order of a stack's rows, and what their handles can change in it. */
export type StackState = {
  /** In the order in which they are shown. */
  ids: readonly string[];
  /** Puts a row at another place, counted from 0. */
  move: (id: string, to: number) => void;
  /** Moves a row down by so many places, or up. */
  moveBy: (id: string, places: number) => void;
};

export const StackContext = createContext<StackState>({ ids: [], move: () => {}, moveBy: () => {} });
