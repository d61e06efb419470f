import { useState } from 'react';
import { useAnimatedReaction } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import type { MovingNumber } from './movingNumber';

type Test = (first: number, second: number) => boolean;

/** The result of a test on two moving numbers. Only a new result causes a render. The test must be a worklet. */
export const useIsPast = (test: Test, first: MovingNumber, second: MovingNumber) => {
  const [isPast, setIsPast] = useState(false);
  useAnimatedReaction(
    () => test(first.get(), second.get()),
    (current, previous) => {
      if (current !== (previous ?? false)) scheduleOnRN(setIsPast, current);
    },
  );
  return isPast;
};
