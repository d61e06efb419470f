import { useRef } from 'react';
import { View, type ViewProps } from 'react-native';
import { useFocusOnNext } from './useFocusOnNext';

/** An item of a list that draws all of its rows. */
export const ListRow = (props: ViewProps) => {
  const row = useRef<View>(null);
  useFocusOnNext(row);
  return <View ref={row} role="listitem" {...props} />;
};
