import { observable } from '@legendapp/state';
import { useValue } from '@legendapp/state/react';
import { useEffect, useRef } from 'react';
import { usePagePath } from '#/library/lists/urlState/address';

/** How long a list may take to show its rows again, of which one gets the focus back. */
const RETURN_DEADLINE_MS = 2000;
const RETRY_MS = 50;

type Press = { currentTarget: unknown };
/** The address that was opened, and the link that led there. */
type Trail = { path: string; href: string };

/** The link that was just pressed by keyboard, until its page has opened. */
const trail$ = observable<Trail | null>(null);
/** The links that led to the current page, and to those before it. */
const trodden: Trail[] = [];
/** The link to a page that was just unmounted. It may come back at once, as while a clinic is being downloaded. */
let left: Trail | undefined;

const leadsTo = ({ path }: Trail, pathname: string) => `${pathname}/`.startsWith(`${path}/`);

/** Whether no visible element has the focus. */
const isFocusFree = () => {
  const focused = document.activeElement;
  return !focused || focused === document.body || focused.getClientRects().length === 0;
};

const findLink = (href: string) => document.querySelector<HTMLElement>(`a[href="${CSS.escape(href)}"]`);

/** Called when a row is pressed: after a press by keyboard, the page that opens gets the focus. */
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
 * Props for the heading of a page: it gets the focus when the page was opened from a list by keyboard, and the row gets
 * it back when the page is left.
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
    // The page may have been unmounted while one of its rows was open.
    cameBy.current = trodden.findLast((way) => leadsTo(way, pathname));
    return () => {
      const { current: way } = cameBy;
      // Not if the user has followed another link from here.
      if (!way || trail$.peek()) return;
      trodden.splice(trodden.indexOf(way));
      leadBack(way);
    };
  }, [isShown]);

  useEffect(() => {
    if (!isShown || !trail || !leadsTo(trail, pathname)) return;
    trail$.set(null);
    // The user may have moved the focus while the page was loading.
    if (!isFocusFree() && document.activeElement !== findLink(trail.href)) return;
    trodden.push(trail);
    cameBy.current = trail;
    heading.current?.focus();
  }, [isShown, pathname, trail]);

  return { ref: heading, tabIndex: -1 };
};
