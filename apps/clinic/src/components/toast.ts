import { observable } from '@legendapp/state';

type ToastTone = 'success' | 'waiting' | 'warning' | 'error';
export type Toast = {
  /** A second toast with the same id takes the first one's place. */
  id: string;
  text: string;
  tone?: ToastTone;
  place?: 'top' | 'bottom';
  action?: { label: string; onPress: () => void };
  durationMs: number;
  testID?: string;
  /** Tells a toast from the one with the same id that it replaces. */
  serial: number;
};

/** The key that moves the focus to the latest toast, and back. */
export const TOAST_KEY = 'F8';

const DURATION_MS = 5_000;
let lastSerial = 0;
export const toasts$ = observable<Toast[]>([]);

export const hideToast = (id: string) => toasts$.set((all) => all.filter((toast) => toast.id !== id));

/** Shows a short message for a moment, without interrupting. */
export const showToast = (toast: Omit<Toast, 'durationMs' | 'serial'> & { durationMs?: number }) => {
  lastSerial += 1;
  const shown = { durationMs: DURATION_MS, ...toast, serial: lastSerial };
  toasts$.set((all) => [...all.filter((other) => other.id !== toast.id), shown]);
};
