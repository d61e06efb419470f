import { openTabStore } from '#/device/keyValue';
import { persistedDevice$ } from '../storage/persisted';
import { lastAuthenticatedUserId$, userId$ } from './state';

type Kept = { place: string; ownerId: string | null };

// Stored: a sign-in with another provider leaves the application, and any page may be loaded again.
const kept$ = persistedDevice$<Kept | null>('placeAfterSignIn', null, openTabStore);

/**
 * Removes the parameters by which the router on phones notes how a link led to a page: opened with them, the page would
 * break. A `path` without an `initial` is the page's own, as that of the first steps.
 */
const withoutRouterParams = (href: string) => {
  const [page = '', query = ''] = href.split('?');
  const params = query.split('&').map((param) => ({ param, name: param.split('=')[0] ?? '' }));
  const isLinked = params.some(({ name }) => name === 'initial');
  const added = ['', 'initial', 'params', 'pop', 'screen', 'state', ...(isLinked ? ['path'] : [])];
  const own = params.filter(({ name }) => !added.includes(name));
  return own.length > 0 ? `${page}?${own.map(({ param }) => param).join('&')}` : page;
};

/** Remembers the page on which somebody was, or which they wanted to open, before they had to sign in. */
export const rememberPlace = (href: string) => {
  const place = withoutRouterParams(href);
  // The start page and those of the sign-in are never returned to.
  if (place !== '/' && !place.startsWith('/auth')) kept$.set({ place, ownerId: lastAuthenticatedUserId$.peek() });
};

export const forgetPlace = () => {
  kept$.set(null);
};

/** The page to return to after signing in; null if another user had opened it. */
export const keptPlace = () => {
  const kept = kept$.peek();
  return kept && (!kept.ownerId || kept.ownerId === userId$.peek()) ? kept.place : null;
};
