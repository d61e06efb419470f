import { type Href, Redirect } from 'expo-router';
import { useEffect, useState } from 'react';
import { forgetPlace, keptPlace } from '#/library/session/placeAfterSignIn';
import { startOf, useOpenTabs } from './tabBar/useOpenTabs';

/** Redirects to the clinic's first tab, or to the page that was open before a sign-in. */
export function HomeScreen() {
  const [place] = useState(keptPlace);
  useEffect(forgetPlace, []);
  const start = startOf(useOpenTabs());
  return <Redirect href={(place ?? `/${start}`) as Href} />;
}
