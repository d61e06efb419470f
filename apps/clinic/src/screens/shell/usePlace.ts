import { usePathname, useUnstableGlobalHref } from 'expo-router';
import { useEffect, useState } from 'react';
import { showAddress } from '#/device/address';
import { keptPlace } from '#/library/session/placeAfterSignIn';
import { takeLaunchPlace } from './launchPlace';

/**
 * The current address, also while no screen is rendered: without its navigator, the router forgets the address inside a
 * layout and reports "/", and a reload would lose the page.
 */
export const usePlace = () => {
  const href = useUnstableGlobalHref();
  const isForgotten = usePathname() === '/';
  const [place, setPlace] = useState(() => {
    const launchPlace = takeLaunchPlace();
    return isForgotten ? (keptPlace() ?? launchPlace ?? '/') : href;
  });
  if (!isForgotten && href !== place) setPlace(href);
  useEffect(() => {
    if (!isForgotten || place === '/') return;
    // After the router, which writes its own address first.
    const timer = setTimeout(() => showAddress(place));
    return () => clearTimeout(timer);
  }, [isForgotten, place]);
  return place;
};
