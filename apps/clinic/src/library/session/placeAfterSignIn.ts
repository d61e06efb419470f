import { openTabStore } from '#/device/keyValue';
import { persistedDevice$ } from '../storage/persisted';
import { lastAuthenticatedUserId$, userId$ } from './state';

type Kept = { place: string; ownerId: string | null };

// Stored: a sign-in with another provider leaves the application, and any page may be loaded again.
const kept$ = persistedDevice$<Kept | null>('placeAfterSignIn', null, openTabStore);

/**
 * On phones, the router adds to the address of a page by which way a link led to it. That page would break on it. A `path`
 * without an `initial` is the page's own, as that of the first steps.
 */
const withoutWay = (href: string) => {
  const [page = '', query = ''] = href.split('?');
  const params = query.split('&').map((param) => ({ param, name: param.split('=')[0] ?? '' }));
  const isLinked = params.some(({ name }) => name === 'initial');
  const added = ['', 'initial', 'params', 'pop', 'screen', 'state', ...(isLinked ? ['path'] : [])];
  const own = params.filter(({ name }) => !added.includes(name));
  return own.length > 0 ? `${page}?${own.map(({ param }) => param).join('&')}` : page;
};

/** Keeps where somebody was, or wanted to go, before they had to sign in. */
export const rememberPlace = (href: string) => {
  const place = withoutWay(href);
  // The start and the sign-in are no places to lead back to.
  if (place !== '/' && !place.startsWith('/auth')) kept$.set({ place, ownerId: lastAuthenticatedUserId$.peek() });
};

export const forgetPlace = () => {
  kept$.set(null);
};

/** What one person had open, the next one on the same device does not get. */
export const keptPlace = () => {
  const kept = kept$.peek();
  return kept && (!kept.ownerId || kept.ownerId === userId$.peek()) ? kept.place : null;
};
