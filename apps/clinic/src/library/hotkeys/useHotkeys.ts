import { useValue } from '@legendapp/state/react';
import { useIsFocused } from 'expo-router';
import { useEffect, useRef, useState } from 'react';
import { type KeyPress, keyboard } from '#/device/keyboard';
import { createFormatForDisplay, hotkeyOf, matchesHeldModifiers } from './hotkey';
import {
  bindHotkeys,
  type HotkeyDefinition,
  type HotkeyOptions,
  hasActiveRegistration,
  heldKeys$,
  isRecordingHotkey$,
  unbindHotkeys,
} from './hotkeyManager';

/** Binds keys of a physical keyboard for as long as the calling screen is in front. */
export const useHotkeys = (definitions: readonly HotkeyDefinition[], commonOptions?: HotkeyOptions) => {
  const [owner] = useState(() => Symbol('hotkeys'));
  const isFocused = useIsFocused();
  const latest = useRef(definitions);
  latest.current = definitions;
  const shape = JSON.stringify(definitions.map(({ hotkey, options }) => [hotkey, { ...commonOptions, ...options }]));

  useEffect(() => {
    if (!isFocused) return;
    const bound: [string, HotkeyOptions][] = JSON.parse(shape);
    bindHotkeys(
      owner,
      bound.map(([hotkey, options], index) => ({
        hotkey,
        options,
        callback: (press) => latest.current[index]?.callback(press),
      })),
    );
    return () => unbindHotkeys(owner);
  }, [owner, isFocused, shape]);
};

/**
 * Binds one combination of keys.
 *
 *     useHotkey('Mod+F', (press) => { press.preventDefault(); search.current?.focus(); });
 */
export const useHotkey = (hotkey: string, callback: (press: KeyPress) => void, options?: HotkeyOptions) =>
  useHotkeys([{ hotkey, callback, options }]);

export const useHeldKeys = (): readonly string[] => Object.values(useValue(heldKeys$));
export const useKeyHold = (key: string) => useValue(() => Object.values(heldKeys$.get()).includes(key));

/** Whether to show a hotkey's hint now: somebody binds it, and its modifiers are held. */
export const useHotkeyHint = (hotkey: string) =>
  useValue(
    () =>
      hasActiveRegistration(hotkey) && matchesHeldModifiers(hotkey, Object.values(heldKeys$.get()), keyboard.platform),
  );

let printedKeys: Promise<ReadonlyMap<string, string> | null> | undefined;

/** Names hotkeys as they are written on this device's keyboard. */
export const useFormatForDisplay = () => {
  const [layout, setLayout] = useState<ReadonlyMap<string, string> | null>(null);
  useEffect(() => {
    printedKeys ??= keyboard.readLayout().catch(() => null);
    void printedKeys.then(setLayout);
  }, []);
  return createFormatForDisplay(
    () => keyboard.platform,
    () => layout,
  );
};

/** Records the next combination that is pressed; Escape gives up. */
export const useHotkeyRecorder = ({ onRecord }: { onRecord?: (hotkey: string) => void } = {}) => {
  const [isRecording, setIsRecording] = useState(false);
  const [recordedHotkey, setRecordedHotkey] = useState<string>();
  const latest = useRef(onRecord);
  latest.current = onRecord;

  useEffect(() => {
    if (!isRecording) return;
    isRecordingHotkey$.set(true);
    const stop = keyboard.listen?.({
      onDown: (press) => {
        press.preventDefault();
        const hotkey = hotkeyOf(press, keyboard.platform);
        if (!hotkey) return;
        setIsRecording(false);
        if (hotkey === 'Escape') return;
        setRecordedHotkey(hotkey);
        latest.current?.(hotkey);
      },
      onUp: () => {},
      onLeave: () => setIsRecording(false),
    });
    return () => {
      isRecordingHotkey$.set(false);
      stop?.();
    };
  }, [isRecording]);

  return {
    isRecording,
    recordedHotkey,
    startRecording: () => setIsRecording(true),
    cancelRecording: () => setIsRecording(false),
  };
};
