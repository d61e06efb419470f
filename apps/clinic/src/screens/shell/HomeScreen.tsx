import { type Href, Redirect } from 'expo-router';
import { useEffect, useState } from 'react';
import { forgetPlace, keptPlace } from '#/library/session/placeAfterSignIn';
import { startOf, useOpenTabs } from './tabBar/useOpenTabs';

/** Leads into the clinic, or back to where somebody was when a sign-in came between. */
export function HomeScreen() {
  const [place] = useState(keptPlace);
  useEffect(forgetPlace, []);
  const start = startOf(useOpenTabs());
  return <Redirect href={(place ?? `/${start}`) as Href} />;
}
