/*
 * Measures its own box with onLayout and hands that size to ViewportProvider, so the children get
 * the panel's measurements instead of the window's. They mount only once both sides are above
 * zero.
 */
import { type ReactNode, useState } from 'react';
import { View } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';
import { FabProvider } from '../floating/FabProvider';
import { ViewportProvider } from '../viewport';

/** Renders a screen in a panel as if that were the whole window, with floating buttons of its own. */
export function MiniAppHost({ children, className }: { children: ReactNode; className?: string }) {
  // Zero stands for not measured yet. A box that later shrinks to zero unmounts the children, and
  // their state is lost.
  const [{ width, height }, setSize] = useState({ width: 0, height: 0 });
  return (
    <View
      className={mergeClasses('relative flex-1 overflow-hidden', className)}
      onLayout={({ nativeEvent: { layout } }) =>
        setSize((known) =>
          known.width === layout.width && known.height === layout.height
            ? known
            : { width: layout.width, height: layout.height },
        )
      }
    >
      {width > 0 && height > 0 && (
        <ViewportProvider width={width} height={height}>
          <FabProvider>{children}</FabProvider>
        </ViewportProvider>
      )}
    </View>
  );
}
