import { createContext, useContext } from 'react';

/** Which arrow keys the shown viewer wants for itself. */
export type KeyState = { isZoomed: boolean; handlesHorizontal: boolean; handlesVertical: boolean };
export const IDLE_KEY_STATE: KeyState = { isZoomed: false, handlesHorizontal: false, handlesVertical: false };

export type GalleryCommand =
  | { type: 'zoom'; dir: 'in' | 'out' | 'reset' }
  /** Shows what lies further that way, by one step; 1 is right, or down. */
  | { type: 'pan'; x: -1 | 0 | 1; y: -1 | 0 | 1 };

type Listener = (command: GalleryCommand) => void;

/** What the gallery and the viewer on its shown page tell each other. */
export const createGalleryControl = (report: (keyState: KeyState) => void) => {
  const listeners = new Set<Listener>();
  return {
    report,
    /** Returns what ends it. */
    subscribe: (listener: Listener) => {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
    send: (command: GalleryCommand) => {
      for (const listener of listeners) listener(command);
    },
  };
};
export type GalleryControl = ReturnType<typeof createGalleryControl>;

const GalleryControlContext = createContext<GalleryControl | null>(null);
export const GalleryControlProvider = GalleryControlContext.Provider;
/** Null outside the gallery. */
export const useGalleryControl = () => useContext(GalleryControlContext);
