import { createContext, type ReactNode, useContext } from 'react';
import { View } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';

/** Locks swiping between tabs; null outside of tabs. */
export const TabSwipeLockContext = createContext<((isLocked: boolean) => void) | null>(null);

/** Wraps a part that scrolls sideways itself, such as a row of pills: touches that begin there never change the tab. */
export function TabSwipeLockArea({ children, className }: { children: ReactNode; className?: string }) {
  const setLocked = useContext(TabSwipeLockContext);
  if (!setLocked) return children;
  const unlock = () => setLocked(false);
  return (
    <View
      // The lock may come too late: without this, browsers would go on to scroll the tabs at the end of the pills.
      className={mergeClasses('[&_*]:overscroll-x-contain', className)}
      onTouchStart={() => setLocked(true)}
      onTouchEnd={unlock}
      onTouchCancel={unlock}
    >
      {children}
    </View>
  );
}
