import { usePathname, useUnstableGlobalHref } from 'expo-router';
import { useEffect, useState } from 'react';
import { showAddress } from '#/device/address';
import { keptPlace } from '#/library/session/placeAfterSignIn';
import { takeLaunchPlace } from './launchPlace';

/**
 * Where the user is in the application, also while none of its screens are drawn: the router forgets what lies
 * inside a layout without its navigator. The address would say "/", and a reload would lose the place.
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
    // The router writes its own address first.
    const timer = setTimeout(() => showAddress(place));
    return () => clearTimeout(timer);
  }, [isForgotten, place]);
  return place;
};
