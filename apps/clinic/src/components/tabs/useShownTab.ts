import type { Href } from 'expo-router';
import { useState } from 'react';
import { usePagePath } from '#/library/lists/urlState/address';
import { isLinkActive } from '../links/useIsLinkActive';

type Tab = { key: string; href?: Href };

/**
 * The index of the tab that the address names. If it names none, because the tabs have no addresses or another page is
 * open, the last one stays.
 */
export const useShownTab = (tabs: readonly Tab[], defaultKey: string) => {
  const pathname = usePagePath();
  const [chosen, choose] = useState(defaultKey);
  const named = tabs.find(({ href }) => isLinkActive(href, pathname))?.key ?? chosen;
  if (named !== chosen) choose(named);
  const index = Math.max(
    0,
    tabs.findIndex(({ key }) => key === named),
  );
  return [index, choose] as const;
};
