/*
 * Ties one recorder to the component's life: it gets the merged options at each render, its store
 * becomes render state, and it is stopped on unmount.
 */
import { useValue } from '@legendapp/state/react';
import { useEffect, useState } from 'react';
import { HotkeyRecorder, type HotkeyRecorderOptions } from './HotkeyRecorder';
import { useDefaultHotkeysOptions } from './hotkeysContext';

/** Lets people choose a hotkey by pressing it. */
export const useHotkeyRecorder = (options?: HotkeyRecorderOptions) => {
  const merged = { ...useDefaultHotkeysOptions().hotkeyRecorder, ...options };
  // The initializer runs only for the first render, so later options reach the recorder through
  // `setOptions`.
  const [recorder] = useState(() => new HotkeyRecorder(merged));
  recorder.setOptions(merged);
  useEffect(() => recorder.stop, [recorder]);
  return {
    ...useValue(recorder.store),
    startRecording: recorder.start,
    stopRecording: recorder.stop,
    cancelRecording: recorder.cancel,
    commitRecording: recorder.commit,
  };
};
