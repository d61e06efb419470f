import { useNavigation } from 'expo-router';
import { useLayoutEffect, useState } from 'react';

type Route = { key: string; params?: { patientId?: string }; state?: { routes: Route[] } };
type State = { key: string; index: number; routes: Route[] };

/**
 * The router opens a second patient's page with what lies below the first one's, and the address stays with the first.
 * False until that is let go.
 */
export const useOwnRoutes = (patientId: string): boolean => {
  const navigation = useNavigation();
  const [inherited, setInherited] = useState(() => {
    const { routes, index } = navigation.getState() as unknown as State;
    const below = routes[index]?.state?.routes[0]?.params?.patientId;
    return below !== undefined && below !== patientId ? routes[index]?.key : undefined;
  });
  useLayoutEffect(() => {
    if (!inherited) return;
    const state = navigation.getState() as unknown as State;
    const routes = state.routes.map((route) => (route.key === inherited ? { ...route, state: undefined } : route));
    navigation.dispatch({ type: 'RESET', target: state.key, payload: { ...state, routes } });
    setInherited(undefined);
  }, [inherited, navigation]);
  return !inherited;
};
