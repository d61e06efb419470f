import { useContext, useEffect, useMemo } from 'react';
import { View, type ViewProps } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import { GridGesturesContext } from './createGestures';

/** The area of a handle, from which a finger drags at once, without a long press. Outside of a grid it does nothing. */
export function HandleInput(props: ViewProps) {
  const hand = useContext(GridGesturesContext);
  const pull = useMemo(() => hand?.createPull(), [hand]);
  useEffect(() => pull?.letGo, [pull]);
  const reach = <View {...props} collapsable={false} />;
  return pull ? <GestureDetector gesture={pull.gesture}>{reach}</GestureDetector> : reach;
}
