import type { ReactNode } from 'react';

/** A browser moves the page away from the keyboard by itself. */
export const KeyboardProvider = ({ children }: { children: ReactNode }) => children;
