/*
 * Lets files be dragged from other windows onto the element behind `dropRef`. While `isInFront`
 * holds, listeners on the window claim file drags that nothing else has handled. A drop is added
 * only if it lands inside the element, with `enabled` set and no layer open.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { View } from 'react-native';
import { keyboard } from '#/device/keyboard';
import { dropFilesToUploaded } from '#/records/documents/adding/sources';
import type { DropZoneOptions } from './useDocumentDropZone';
import { useIsInFront } from './useIsInFront';

/** Takes files that are dragged here from other windows. */
export const useDocumentDropZone = ({ onAdd, enabled }: DropZoneOptions) => {
  const dropRef = useRef<View>(null);
  const [isDragOver, setIsDragOver] = useState(false);
  const isInFront = useIsInFront();
  // Calls the latest `onAdd` without being a dependency, so a new function at each render doesn't
  // set up the listeners again.
  const add = useEffectEvent(onAdd);
  useEffect(() => {
    if (!isInFront) return;
    const end = new AbortController();
    const isWelcome = ({ target }: DragEvent) =>
      enabled && !keyboard.isLayerOpen() && (dropRef.current as unknown as Node | null)?.contains(target as Node);

    // Listens on the whole window: a browser would leave the application to open a file that is dropped elsewhere.
    const take = (event: DragEvent) => {
      const { dataTransfer } = event;
      if (!dataTransfer?.types.includes('Files') || event.defaultPrevented) return;
      // Needed for `dragover` too, since browsers allow a drop only where that event was
      // cancelled.
      event.preventDefault();
      const isHere = Boolean(isWelcome(event));
      if (event.type === 'dragover') {
        dataTransfer.dropEffect = isHere ? 'copy' : 'none';
        return setIsDragOver(isHere);
      }
      setIsDragOver(false);
      if (isHere) add(dropFilesToUploaded([...dataTransfer.files]));
    };
    // By the pointer's position, since Safari sets no `relatedTarget`.
    const leave = ({ clientX, clientY }: DragEvent) => {
      // Moving between elements also fires `dragleave`, but inside the window. At a width of 800,
      // an x of 799 changes nothing and 800 counts as having left.
      if (clientX <= 0 || clientY <= 0 || clientX >= innerWidth || clientY >= innerHeight) setIsDragOver(false);
    };
    window.addEventListener('dragover', take, { signal: end.signal });
    window.addEventListener('drop', take, { signal: end.signal });
    window.addEventListener('dragleave', leave, { signal: end.signal });
    return () => {
      // One abort removes the three listeners. The state is reset as well, because no later event
      // would reach them to clear it.
      end.abort();
      setIsDragOver(false);
    };
  }, [isInFront, enabled]);
  return { dropRef, isDragOver };
};
