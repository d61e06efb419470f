import type { Href } from 'expo-router';
import { usePagePath } from '#/library/lists/urlState/address';

/** The path that a link leads to: a pattern such as "/patients/[id]" with its parameters filled in. */
export const pathOf = (href: Href): string => {
  if (typeof href === 'string') return href.replace(/[?#].*/, '');
  const params: Record<string, unknown> = href.params ?? {};
  return href.pathname.replace(/\[(?:\.\.\.)?([^\]]+)\]/g, (_, name: string) => {
    const value = params[name];
    return Array.isArray(value) ? value.map(encodeURIComponent).join('/') : encodeURIComponent(String(value ?? ''));
  });
};

export const isLinkActive = (href: Href | undefined, pathname: string) => {
  if (!href) return false;
  const target = pathOf(href);
  if (target.startsWith('./')) return pathname.endsWith(target.slice(1));
  return pathname === target || pathname.startsWith(`${target}/`);
};

/** Whether a link leads to the screen that is shown, or to one above it. */
export const useIsLinkActive = (href: Href | undefined) => isLinkActive(href, usePagePath());
