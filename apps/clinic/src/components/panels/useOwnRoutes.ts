import { useNavigation } from 'expo-router';
import { useLayoutEffect, useState } from 'react';

type Route = { key: string; params?: Readonly<Record<string, unknown>>; state?: { routes: Route[] } };
type State = { key: string; index: number; routes: Route[] };

/**
 * Works around the router, which opens a second record's page with the nested routes of the first one, so that the
 * address stays with the first. Returns false until those routes are dropped.
 *
 *     const hasOwnRoutes = useOwnRoutes('patientId', patientId);
 */
export const useOwnRoutes = (param: string, id: string): boolean => {
  const navigation = useNavigation();
  const [inherited, setInherited] = useState(() => {
    const { routes, index } = navigation.getState() as unknown as State;
    const below = routes[index]?.state?.routes[0]?.params?.[param];
    return below !== undefined && below !== id ? routes[index]?.key : undefined;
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
