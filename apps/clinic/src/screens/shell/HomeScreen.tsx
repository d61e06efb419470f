import { type Href, Redirect } from 'expo-router';
import { useEffect, useState } from 'react';
import { forgetPlace, keptPlace } from '#/library/session/placeAfterSignIn';

/** The clinic opens with its patients, unless a sign-in came between somebody and their place. */
export function HomeScreen() {
  const [place] = useState(keptPlace);
  useEffect(forgetPlace, []);
  return <Redirect href={(place ?? '/patients') as Href} />;
}
