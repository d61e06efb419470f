import { useNavigation } from 'expo-router';
import { useCallback, useState } from 'react';

/** The layer has left the screen by then. */
const CLOSING_MS = 250;

type State = { key: string; routes: readonly unknown[] };

/** Opened by its address, such a route has nothing below it: the first screen of its stack takes its place. */
const leave = ({ key, routes }: State) =>
  routes.length > 1
    ? { type: 'POP', payload: { count: 1 }, target: key }
    : { type: 'REPLACE', payload: { name: 'index' }, target: key };

/**
 * For a route that draws itself as a layer over the screen below. The layer leaves first, and its route after it.
 *
 *     <ResponsiveLayer {...useModalAsExpoRoute()} title="مشاركة الدعوة">
 */
export const useModalAsExpoRoute = () => {
  const navigation = useNavigation();
  const [isClosing, setIsClosing] = useState(false);
  const onClose = useCallback(() => {
    setIsClosing(true);
    setTimeout(() => {
      // This route alone: by now somebody may have gone back, or on to another page.
      navigation.dispatch(leave);
      setIsClosing(false);
    }, CLOSING_MS);
  }, [navigation]);
  return { hasRouterIntegration: false as const, isOpen: !isClosing, onClose };
};
