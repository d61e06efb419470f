import { useSegments } from 'expo-router';
import { useState } from 'react';
import type { FabRegistration } from './FabProvider';
import { useFab } from './useFab';

const SECONDARY = { size: 'sm', variant: 'secondary' } as const;

type Props = {
  primary: FabRegistration;
  secondary1?: FabRegistration;
  secondary2?: FabRegistration;
  screenKey?: string;
};

/** Up to three floating buttons for the screen that draws it; they appear where the frame has room for them. */
export function MultipleFab({ primary, secondary1, secondary2, screenKey }: Props) {
  const route = useSegments().join('/');
  const [routeKey] = useState(route);
  const key = { screenKey: screenKey ?? routeKey };
  useFab('primary', { ...primary, ...key });
  useFab('secondary1', secondary1 ? { ...SECONDARY, ...secondary1, ...key } : null);
  useFab('secondary2', secondary2 ? { ...SECONDARY, ...secondary2, ...key } : null);
  return null;
}
