import type { SubmitOnEnterProps } from './SubmitOnEnter.types';

/** The key of a phone's own keyboard belongs to the field: most lead to the next one. */
export const SubmitOnEnter = ({ children }: SubmitOnEnterProps) => children;
