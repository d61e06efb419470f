import { createContext, type ReactNode, useContext } from 'react';
import { View } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';

/** Keeps the tabs from turning while it is set; null where there are none. */
export const TabSwipeLockContext = createContext<((isLocked: boolean) => void) | null>(null);

/** A part of a tab that is itself pushed sideways, as a row of pills: a finger that begins in it never turns the tab. */
export function TabSwipeLockArea({ children, className }: { children: ReactNode; className?: string }) {
  const setLocked = useContext(TabSwipeLockContext);
  if (!setLocked) return children;
  const unlock = () => setLocked(false);
  return (
    <View
      // A browser that hears of the lock late would go on with the tabs where the pills end.
      className={mergeClasses('[&_*]:overscroll-x-contain', className)}
      onTouchStart={() => setLocked(true)}
      onTouchEnd={unlock}
      onTouchCancel={unlock}
    >
      {children}
    </View>
  );
}
