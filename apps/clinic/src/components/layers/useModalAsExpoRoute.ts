import { useNavigation } from 'expo-router';
import { useCallback, useEffect, useState } from 'react';
import { useIsPainted } from '../useIsPainted';

/** The duration of the closing animation. */
const CLOSING_MS = 250;

type State = { key: string; routes: readonly { name: string }[] };

/**
 * For a route that renders as a layer over the screen below. The layer closes first, then the route is removed.
 *
 *     <ResponsiveLayer {...useModalAsExpoRoute()} title="مشاركة الدعوة">
 */
export const useModalAsExpoRoute = () => {
  const navigation = useNavigation();
  const [isClosing, setIsClosing] = useState(false);
  // Before the first paint, the stack has no state of its own yet.
  const isPainted = useIsPainted();
  const fillBelow = useCallback(() => {
    const state = navigation.getState() as unknown as State;
    if (state.routes.length > 1) return;
    // Opened by its address, the route has nothing below it: the stack's first screen is put there.
    const routes = [{ name: 'index' }, ...state.routes];
    navigation.dispatch({ type: 'RESET', target: state.key, payload: { ...state, routes, index: 1 } });
  }, [navigation]);
  useEffect(() => {
    if (isPainted) fillBelow();
  }, [isPainted, fillBelow]);
  const onClose = useCallback(() => {
    // On a slow device, somebody may be quicker than the paint. The only route of a stack could not be removed, and the
    // layer would open again.
    fillBelow();
    setIsClosing(true);
    setTimeout(() => {
      // Removes only this route: the user may have left it meanwhile.
      navigation.dispatch(({ key }: State) => ({ type: 'POP', payload: { count: 1 }, target: key }));
      setIsClosing(false);
    }, CLOSING_MS);
  }, [navigation, fillBelow]);
  return { hasRouterIntegration: false as const, isOpen: !isClosing, onClose };
};
