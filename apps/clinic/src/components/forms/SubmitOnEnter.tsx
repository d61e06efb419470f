import type { SubmitOnEnterProps } from './SubmitOnEnter.types';

/** Does nothing on phones, where the keyboard's return key belongs to the field: mostly, it moves to the next one. */
export const SubmitOnEnter = ({ children }: SubmitOnEnterProps) => children;
