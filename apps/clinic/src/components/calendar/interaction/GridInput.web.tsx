/*
 * Renders the grid's area and, while it is mounted, connects its element to the pointer and, if
 * there are blocks, key listeners.
 */
import { useEffect, useRef } from 'react';
import { View } from 'react-native';
import type { GridInputProps } from './gridInput.types';
import { listenToKeys } from './listenToKeys';
import { listenToPointers } from './listenToPointers';

/** The area of the grid that listens to mouse, fingers, pen and keyboard. */
export function GridInput({ listener, scrollY, hasBlocks = true, className = '', ...props }: GridInputProps) {
  const area = useRef<View>(null);
  useEffect(() => {
    const node = area.current as unknown as HTMLElement;
    const stopPointers = listenToPointers(node, listener, scrollY);
    const stopKeys = hasBlocks ? listenToKeys(node, listener) : undefined;
    return () => {
      stopPointers();
      stopKeys?.();
    };
  }, [listener, scrollY, hasBlocks]);
  // The browser keeps vertical panning for itself and leaves sideways movements of a finger to the
  // pointer listener.
  return <View ref={area} {...props} className={`touch-pan-y select-none ${className}`} />;
}
