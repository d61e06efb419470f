import { observable } from '@legendapp/state';
import type { AlertButton } from './Alert';

export type Question = {
  title: string;
  message?: string;
  buttons: AlertButton[];
  onDismiss?: () => void;
  /** Present when a text is asked for. */
  input?: { initial?: string; placeholder?: string };
};

/** Asked one after the other. */
export const questions$ = observable<Question[]>([]);
