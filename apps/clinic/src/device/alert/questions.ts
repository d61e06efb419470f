import { observable } from '@legendapp/state';
import type { AlertButton, AlertOptions } from './Alert';

export type Question = AlertOptions & {
  id: number;
  title: string;
  message?: string;
  buttons: AlertButton[];
  /** Present when a text is asked for. */
  input?: { initial?: string; placeholder?: string };
};

/** The questions that wait for an answer. They are shown one after the other. */
export const questions$ = observable<Question[]>([]);

let count = 0;
export const askQuestion = (question: Omit<Question, 'id'>) => {
  questions$.push({ id: ++count, ...question });
};

/** Closes all questions without an answer. */
export const dismissQuestions = () => {
  const open = questions$.peek();
  questions$.set([]);
  for (const { onDismiss } of open) onDismiss?.();
};
