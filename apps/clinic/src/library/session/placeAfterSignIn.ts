import { lastAuthenticatedUserId$, userId$ } from './state';

let kept: { place: string; ownerId: string | null } | null = null;

/** Keeps where somebody was, or wanted to go, before they had to sign in. */
export const rememberPlace = (place: string) => {
  // The start and the sign-in are no places to lead back to.
  if (place !== '/' && !place.startsWith('/auth')) kept = { place, ownerId: lastAuthenticatedUserId$.peek() };
};

export const forgetPlace = () => {
  kept = null;
};

/** What one person had open, the next one on the same device does not get. */
export const keptPlace = () => (kept && (!kept.ownerId || kept.ownerId === userId$.peek()) ? kept.place : null);
