import { useSyncExternalStore } from 'react';
import { userId$ } from '#/library/session/state';

/*
 * Passwords of review sets. The server tells them once: they lie here, in memory alone, until they are hidden, the
 * application ends, or another person sits at it.
 */

type BySlot = ReadonlyMap<number, string>;
const NOTHING: BySlot = new Map();
const revealed = new Map<string, BySlot>();
const followers = new Set<() => void>();

const tellFollowers = () => {
  for (const follower of [...followers]) follower();
};

/** Slots stay in the order in which they were first revealed. Passwords are given by the numbers of their slots. */
export const revealPasswords = (setId: string, passwords: Readonly<Record<string, string>>): void => {
  const bySlot = new Map(revealed.get(setId));
  // Objects list their numbers in ascending order.
  for (const [slot, password] of Object.entries(passwords)) bySlot.set(Number(slot), password);
  revealed.set(setId, bySlot);
  tellFollowers();
};

export const forgetPasswords = (setId: string): void => {
  if (revealed.delete(setId)) tellFollowers();
};

// What is worked out from other values tells of changes only once it was read.
userId$.peek();
userId$.onChange(() => {
  revealed.clear();
  tellFollowers();
});

const follow = (follower: () => void) => {
  followers.add(follower);
  return () => followers.delete(follower);
};

export const useRevealedPasswords = (setId: string): BySlot =>
  useSyncExternalStore(follow, () => revealed.get(setId) ?? NOTHING);
