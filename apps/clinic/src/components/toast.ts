import { observable } from '@legendapp/state';

export type ToastTone = 'success' | 'waiting' | 'warning' | 'error';
export type Toast = {
  /** A second toast with the same id takes the first one's place. */
  id: string;
  text: string;
  tone?: ToastTone;
  place?: 'top' | 'bottom';
  action?: { label: string; onPress: () => void };
  durationMs: number;
  testID?: string;
  /** Tells a toast from one like it whose place it takes. */
  serial: number;
};

/** Leads the keyboard to the latest toast, and back. */
export const TOAST_KEY = 'F8';

const DURATION_MS = 5_000;
let lastSerial = 0;
export const toasts$ = observable<Toast[]>([]);

export const hideToast = (id: string) => toasts$.set((all) => all.filter((toast) => toast.id !== id));

/** Tells, for a moment and without stopping anyone, that something was done. */
export const showToast = (toast: Omit<Toast, 'durationMs' | 'serial'> & { durationMs?: number }) => {
  lastSerial += 1;
  const shown = { durationMs: DURATION_MS, ...toast, serial: lastSerial };
  toasts$.set((all) => [...all.filter((other) => other.id !== toast.id), shown]);
};
