import type { ReactNode } from 'react';

/** What a row is dragged by. */
export const HandleGesture = ({ children }: { children: ReactNode }) => children;
