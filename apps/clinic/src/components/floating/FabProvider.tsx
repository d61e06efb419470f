/*
 * Keeps which button fills each slot, how tall the drawn group is and how far it must be lifted,
 * and hands this down through two contexts. Code that registers buttons takes the one with the
 * setters alone, whose value stays the same between renders; code that draws takes the other,
 * which also carries the state. Without a provider above, both give setters that do nothing.
 */
import { createContext, type ReactNode, useContext, useMemo, useState } from 'react';
import type { FabProps } from './Fab';

/**
 * The order counts: `FabSlot` draws the buttons in it, and the first one here that names a
 * placement decides for the group.
 */
export const fabSlotKeys = ['primary', 'secondary1', 'secondary2'] as const;
export type FabSlotKey = (typeof fabSlotKeys)[number];
export type FabRegistration = FabProps & { screenKey?: string };
type Fabs = Readonly<Record<FabSlotKey, FabRegistration | null>>;

const NONE: Fabs = { primary: null, secondary1: null, secondary2: null };

type Actions = {
  setFab: (slot: FabSlotKey, registration: FabRegistration | null) => void;
  setSlotHeight: (height: number) => void;
  setOffset: (id: string, value: number | null | undefined) => void;
};
const doNothing = () => {};
const ACTIONS_ELSEWHERE: Actions = { setFab: doNothing, setSlotHeight: doNothing, setOffset: doNothing };

// A context of its own: otherwise a screen would render again because of the button that it has registered.
const FabActionsContext = createContext(ACTIONS_ELSEWHERE);
export const useFabActions = () => useContext(FabActionsContext);

export const FabContext = createContext({ ...ACTIONS_ELSEWHERE, fabs: NONE, totalHeight: 0, offset: 0 });

/** Bars at the same edge overlap, so that the buttons only need to clear the highest. */
export const combineFabOffsets = (offsets: Readonly<Record<string, number>>) => Math.max(0, ...Object.values(offsets));

/** Holds the floating buttons of the screen in front. */
export function FabProvider({ children }: { children: ReactNode }) {
  const [fabs, setFabs] = useState(NONE);
  const [totalHeight, setSlotHeight] = useState(0);
  const [offsets, setOffsets] = useState<Readonly<Record<string, number>>>({});

  const actions = useMemo<Actions>(
    () => ({
      // Compares by identity, so an equal copy counts as a change; `useFab` therefore passes the
      // same object on while its content is equal.
      setFab: (slot, registration) =>
        setFabs((current) => (current[slot] === registration ? current : { ...current, [slot]: registration })),
      setSlotHeight,
      setOffset: (id, value) =>
        setOffsets((current) => {
          // For null this compares with undefined, which a missing id gives too: removing an
          // offset twice causes no update.
          if (current[id] === (value ?? undefined)) return current;
          const { [id]: _, ...others } = current;
          return value == null ? others : { ...others, [id]: value };
        }),
    }),
    [],
  );
  // Offsets of 16 and 56 give 56 here, not 72.
  const shown = useMemo(
    () => ({ ...actions, fabs, totalHeight, offset: combineFabOffsets(offsets) }),
    [actions, fabs, totalHeight, offsets],
  );
  return (
    <FabActionsContext.Provider value={actions}>
      <FabContext.Provider value={shown}>{children}</FabContext.Provider>
    </FabActionsContext.Provider>
  );
}
