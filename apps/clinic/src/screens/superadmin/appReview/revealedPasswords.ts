import { useSyncExternalStore } from 'react';
import { userId$ } from '#/library/session/state';

/*
 * Passwords of review sets. The server sends them only once, and they are kept only in memory here, until they are
 * hidden, the application ends or another user signs in.
 */

type BySlot = ReadonlyMap<number, string>;
const NOTHING: BySlot = new Map();
const revealed = new Map<string, BySlot>();
const listeners = new Set<() => void>();

const notifyListeners = () => {
  for (const listener of [...listeners]) listener();
};

/** Adds passwords, by the numbers of their slots. Slots keep the order in which they were first revealed. */
export const revealPasswords = (setId: string, passwords: Readonly<Record<string, string>>): void => {
  const bySlot = new Map(revealed.get(setId));
  // The keys of an object that are numbers come in ascending order.
  for (const [slot, password] of Object.entries(passwords)) bySlot.set(Number(slot), password);
  revealed.set(setId, bySlot);
  notifyListeners();
};

export const forgetPasswords = (setId: string): void => {
  if (revealed.delete(setId)) notifyListeners();
};

// `userId$` is computed from other observables, and reports changes only once it was read.
userId$.peek();
userId$.onChange(() => {
  revealed.clear();
  notifyListeners();
});

const subscribe = (listener: () => void) => {
  listeners.add(listener);
  return () => listeners.delete(listener);
};

export const useRevealedPasswords = (setId: string): BySlot =>
  useSyncExternalStore(subscribe, () => revealed.get(setId) ?? NOTHING);
