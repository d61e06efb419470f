import { observable } from '@legendapp/state';
import { useValue } from '@legendapp/state/react';
import { usePathname } from 'expo-router';
import { useEffect, useRef } from 'react';

/** A list that comes back is read from the device first. */
const RETURN_DEADLINE_MS = 2000;
const RETRY_MS = 50;

type Press = { currentTarget: unknown };
type Trail = { path: string; href: string };

const trail$ = observable<Trail | null>(null);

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

const leadBack = (href: string) => {
  const deadline = Date.now() + RETURN_DEADLINE_MS;
  const attempt = () => {
    if (!isFocusFree()) return;
    findLink(href)?.focus();
    if (isFocusFree() && Date.now() < deadline) setTimeout(attempt, RETRY_MS);
  };
  setTimeout(attempt);
};

/**
 * For the heading of a page: takes the focus of a keyboard that opened the page from a list, and gives it back to the
 * row when the page is left.
 */
export const useArrivalOfKeyboard = (isShown: boolean): object | undefined => {
  const heading = useRef<HTMLElement>(null);
  const cameFrom = useRef<string>(undefined);
  const pathname = usePathname();
  const trail = useValue(trail$);

  useEffect(() => {
    // The address of a page with tabs goes on to one of them.
    if (!isShown || !trail || !`${pathname}/`.startsWith(`${trail.path}/`)) return;
    trail$.set(null);
    // Somebody may have gone on meanwhile, while the page was being loaded.
    if (!isFocusFree() && document.activeElement !== findLink(trail.href)) return;
    cameFrom.current = trail.href;
    heading.current?.focus();
  }, [isShown, pathname, trail]);

  useEffect(() => {
    if (!isShown) return;
    return () => {
      if (cameFrom.current) leadBack(cameFrom.current);
      cameFrom.current = undefined;
    };
  }, [isShown]);

  return { ref: heading, tabIndex: -1 };
};
