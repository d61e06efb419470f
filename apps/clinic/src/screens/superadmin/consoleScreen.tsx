/*
 * Gives a route one lazily loaded page of the console, with a centred spinner in its place
 * meanwhile.
 */
import { type ComponentType, Suspense } from 'react';
import { View } from 'react-native';
import { lazyPart } from '../../components/lazyPart';
import { Spinner } from '../../components/Spinner';

type Console = typeof import('./console');

/** A page of the operators' console, for its route: `export default consoleScreen('SuperadminStart')`. */
export const consoleScreen = (name: keyof Console) => {
  // Made once per route, outside the returned component; made during a render, it would be a new
  // component type each time and lose the page's state.
  const Screen = lazyPart(async () => ({ default: (await import('./console'))[name] as ComponentType }), {
    isForFew: true,
  });
  return () => (
    <Suspense
      fallback={
        <View className="flex-1 items-center justify-center bg-background-0">
          <Spinner size="large" />
        </View>
      }
    >
      <Screen />
    </Suspense>
  );
};
