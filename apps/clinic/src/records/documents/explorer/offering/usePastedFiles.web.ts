import { useEffect, useEffectEvent } from 'react';
import { keyboard } from '#/device/keyboard';
import { dropFilesToUploaded } from '#/records/documents/adding/sources';
import type { DropZoneOptions } from './useDocumentDropZone';
import { useIsInFront } from './useIsInFront';

/** Takes files that are pasted by the keyboard. The browser hands them over without asking for a permission. */
export const usePastedFiles = ({ onAdd, enabled }: DropZoneOptions) => {
  const isInFront = useIsInFront();
  const paste = useEffectEvent((event: ClipboardEvent) => {
    const files = [...(event.clipboardData?.files ?? [])];
    if (files.length === 0 || keyboard.isTyping() || keyboard.isLayerOpen()) return;
    event.preventDefault();
    onAdd(dropFilesToUploaded(files));
  });
  useEffect(() => {
    if (!isInFront || !enabled) return;
    document.addEventListener('paste', paste);
    return () => document.removeEventListener('paste', paste);
  }, [isInFront, enabled]);
};
