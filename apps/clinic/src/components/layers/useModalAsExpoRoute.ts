import { useNavigation } from 'expo-router';
import { useCallback, useEffect, useState } from 'react';
import { useIsPainted } from '../useIsPainted';

/** The layer has left the screen by then. */
const CLOSING_MS = 250;

type State = { key: string; routes: readonly { name: string }[] };

/**
 * For a route that draws itself as a layer over the screen below. The layer leaves first, and its route after it.
 *
 *     <ResponsiveLayer {...useModalAsExpoRoute()} title="مشاركة الدعوة">
 */
export const useModalAsExpoRoute = () => {
  const navigation = useNavigation();
  const [isClosing, setIsClosing] = useState(false);
  // Before that the stack has not taken up its own state.
  const isPainted = useIsPainted();
  useEffect(() => {
    const state = navigation.getState() as unknown as State;
    if (!isPainted || state.routes.length > 1) return;
    // Opened by its address it has nothing below it: the first screen of its stack belongs there.
    const routes = [{ name: 'index' }, ...state.routes];
    navigation.dispatch({ type: 'RESET', target: state.key, payload: { ...state, routes, index: 1 } });
  }, [isPainted, navigation]);
  const onClose = useCallback(() => {
    setIsClosing(true);
    setTimeout(() => {
      // This route alone: by now somebody may have gone back, or on to another page.
      navigation.dispatch(({ key }: State) => ({ type: 'POP', payload: { count: 1 }, target: key }));
      setIsClosing(false);
    }, CLOSING_MS);
  }, [navigation]);
  return { hasRouterIntegration: false as const, isOpen: !isClosing, onClose };
};
