import { createContext, type ReactNode, useContext, useMemo } from 'react';
import { PanResponder, View } from 'react-native';

const CLOSES_BELOW = 96;
const CLOSES_FASTER_THAN = 0.5;
const BEGINS_AFTER = 4;

/** What a sheet does while a finger pulls it down, and when it lets go. */
type SheetPull = { pull: (distance: number) => void; release: (isClosing: boolean) => void };
export const SheetPullContext = createContext<SheetPull>({ pull: () => {}, release: () => {} });

/** The handle of a sheet. The sheet can be pulled down by its children, too. */
export function SheetHandle({ children }: { children?: ReactNode }) {
  const { pull, release } = useContext(SheetPullContext);
  const responder = useMemo(
    () =>
      PanResponder.create({
        onMoveShouldSetPanResponder: (_event, { dx, dy }) => dy > BEGINS_AFTER && dy > Math.abs(dx),
        onPanResponderTerminationRequest: () => false,
        onPanResponderMove: (_event, { dy }) => pull(Math.max(0, dy)),
        onPanResponderRelease: (_event, { dy, vy }) => release(dy > CLOSES_BELOW || vy > CLOSES_FASTER_THAN),
        onPanResponderTerminate: () => release(false),
      }),
    [pull, release],
  );
  return (
    <View className="shrink-0 touch-none" {...responder.panHandlers}>
      <View className="my-2 h-1 w-10 self-center rounded-full bg-outline-300" />
      {children}
    </View>
  );
}
