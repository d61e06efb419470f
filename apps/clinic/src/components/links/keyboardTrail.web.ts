import { observable } from '@legendapp/state';
import { useValue } from '@legendapp/state/react';
import { useEffect, useRef } from 'react';
import { usePagePath } from '#/library/lists/urlState/address';

/** A list that comes back is read from the device first. */
const RETURN_DEADLINE_MS = 2000;
const RETRY_MS = 50;

type Press = { currentTarget: unknown };
/** The address that was opened, and the link that led there. */
type Trail = { path: string; href: string };

/** Whoever pressed a link with the keyboard and has not arrived yet. */
const trail$ = observable<Trail | null>(null);
/** The way to the page that is shown, and to those before it. */
const trodden: Trail[] = [];
/** The way to a page that has just gone; it may only be drawn anew, as while a clinic is still being downloaded. */
let left: Trail | undefined;

const leadsTo = ({ path }: Trail, pathname: string) => `${pathname}/`.startsWith(`${path}/`);

/** Whether nothing that can be seen has the focus. */
const isFocusFree = () => {
  const focused = document.activeElement;
  return !focused || focused === document.body || focused.getClientRects().length === 0;
};

const findLink = (href: string) => document.querySelector<HTMLElement>(`a[href="${CSS.escape(href)}"]`);

/** Called when a row is pressed: whoever did it with the keyboard goes on in the page that opens. */
export const leadKeyboard = ({ currentTarget }: Press) => {
  const link = currentTarget as HTMLAnchorElement;
  const href = link.getAttribute?.('href');
  trail$.set(href && link.matches(':focus-visible') ? { path: link.pathname, href } : null);
};

const leadBack = (way: Trail) => {
  left = way;
  const deadline = Date.now() + RETURN_DEADLINE_MS;
  const attempt = () => {
    if (left !== way) return;
    if (isFocusFree()) findLink(way.href)?.focus();
    if (isFocusFree() && Date.now() < deadline) setTimeout(attempt, RETRY_MS);
    else left = undefined;
  };
  setTimeout(attempt);
};

/**
 * For the heading of a page: takes the focus of a keyboard that opened the page from a list, and gives it back to the
 * row when the page is left.
 */
export const useArrivalOfKeyboard = (isShown: boolean): object | undefined => {
  const heading = useRef<HTMLElement>(null);
  const cameBy = useRef<Trail>(undefined);
  const pathname = usePagePath();
  const trail = useValue(trail$);

  // biome-ignore lint/correctness/useExhaustiveDependencies: the page stays the same while its tabs change the address
  useEffect(() => {
    if (!isShown) return;
    if (left && leadsTo(left, pathname)) {
      trodden.push(left);
      left = undefined;
      if (isFocusFree()) heading.current?.focus();
    }
    // The page may have been gone while one of its rows was open.
    cameBy.current = trodden.findLast((way) => leadsTo(way, pathname));
    return () => {
      const { current: way } = cameBy;
      // Not for somebody who goes on from here.
      if (!way || trail$.peek()) return;
      trodden.splice(trodden.indexOf(way));
      leadBack(way);
    };
  }, [isShown]);

  useEffect(() => {
    if (!isShown || !trail || !leadsTo(trail, pathname)) return;
    trail$.set(null);
    // Somebody may have gone on meanwhile, while the page was being loaded.
    if (!isFocusFree() && document.activeElement !== findLink(trail.href)) return;
    trodden.push(trail);
    cameBy.current = trail;
    heading.current?.focus();
  }, [isShown, pathname, trail]);

  return { ref: heading, tabIndex: -1 };
};
