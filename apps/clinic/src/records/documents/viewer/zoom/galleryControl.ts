import { createContext, useContext } from 'react';

/** Which arrow keys the shown viewer handles itself, so that they turn no page. */
export type KeyState = { isZoomed: boolean; handlesHorizontal: boolean; handlesVertical: boolean };
export const IDLE_KEY_STATE: KeyState = { isZoomed: false, handlesHorizontal: false, handlesVertical: false };

export type GalleryCommand =
  | { type: 'zoom'; dir: 'in' | 'out' | 'reset' }
  /** Moves the view by one step, towards what lies there; 1 is right, or down. */
  | { type: 'pan'; x: -1 | 0 | 1; y: -1 | 0 | 1 };

type Listener = (command: GalleryCommand) => void;

/** Connects the gallery to the viewer on its shown page: commands go to the viewer, its key state comes back. */
export const createGalleryControl = (report: (keyState: KeyState) => void) => {
  const listeners = new Set<Listener>();
  return {
    report,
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
