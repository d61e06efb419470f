import { useContext, useEffect, useMemo } from 'react';
import { View, type ViewProps } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import { GridGesturesContext } from './createGestures';

/** The reach of a handle, from which a finger drags without having rested. Outside a grid it only shows the handle. */
export function HandleInput(props: ViewProps) {
  const hand = useContext(GridGesturesContext);
  const pull = useMemo(() => hand?.createPull(), [hand]);
  useEffect(() => pull?.letGo, [pull]);
  const reach = <View {...props} collapsable={false} />;
  return pull ? <GestureDetector gesture={pull.gesture}>{reach}</GestureDetector> : reach;
}
