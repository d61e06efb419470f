import type { Href } from 'expo-router';
import { createContext } from 'react';

export type HeaderClose = {
  /** Where closing leads when nothing lies beneath. */
  href: Href;
  title?: string;
  onClose?: () => void;
  /** Whether there is something to close; else the router is asked. */
  canClose?: boolean;
};

/** How the area is closed in which a screen is shown, for the headers of all its screens. */
export const HeaderCloseContext = createContext<HeaderClose | undefined>(undefined);
