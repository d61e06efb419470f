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

const useRouteKey = () => {
  const route = useSegments().join('/');
  const [key] = useState(route);
  return key;
};

/** Up to three floating buttons for the screen that draws it; they appear where the frame has room for them. */
export function MultipleFab({ primary, secondary1, secondary2, screenKey }: Props) {
  const routeKey = useRouteKey();
  const key = { screenKey: screenKey ?? routeKey };
  useFab('primary', { ...primary, ...key });
  useFab('secondary1', secondary1 ? { ...SECONDARY, ...secondary1, ...key } : null);
  useFab('secondary2', secondary2 ? { ...SECONDARY, ...secondary2, ...key } : null);
  return null;
}

/** The one floating button that opens a layer; its `ref` gets the focus back. */
export function BottomSheetFab(registration: FabRegistration) {
  useFab('primary', { ...registration, screenKey: useRouteKey() });
  return null;
}
