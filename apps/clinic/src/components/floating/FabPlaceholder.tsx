import { useContext } from 'react';
import { View } from 'react-native';
import { useIsTouch } from '../viewport';
import { FabContext } from './FabProvider';

const UNMEASURED = 75;
const GAP = 24;

/** Ends a list, so that its last rows can be moved out from under the floating buttons. */
export function FabPlaceholder() {
  const { totalHeight } = useContext(FabContext);
  if (!useIsTouch()) return null;
  return <View style={{ height: totalHeight > 0 ? totalHeight + GAP : UNMEASURED }} />;
}
