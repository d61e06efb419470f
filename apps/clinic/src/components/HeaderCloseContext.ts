import type { Href } from 'expo-router';
import { createContext } from 'react';

export type HeaderClose = {
  /** Where closing leads when there is no screen beneath. */
  href: Href;
  title?: string;
  onClose?: () => void;
  /** Whether there is something to close; by default, the router knows. */
  canClose?: boolean;
};

/** How an area of several screens is closed, for the headers of all of them. */
export const HeaderCloseContext = createContext<HeaderClose | undefined>(undefined);
