/*
 * Runs the hotkey hooks together, with simulated key presses going through the real keyboard
 * module and the shared manager. The tests follow a named hotkey as its keys are changed, taken
 * away and reset, and a recorder in both of its modes. Listening starts before each test and ends
 * after it, since the manager's state is shared by the whole module.
 */
import { act, renderHook, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { Pressable } from 'react-native';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { AppHotkeys } from './appHotkeys';
import { HotkeysProvider } from './HotkeysProvider';
import { startHotkeys } from './hotkeyManager';
import { useAppHotkeyList, useAppHotkeys, useCustomHotkeys } from './useAppHotkeys';
import { useFormatForDisplay } from './useFormatForDisplay';
import { useHotkeyRecorder } from './useHotkeyRecorder';
import { useHeldKeyCodes, useHotkeyHint, useHotkeyScopesState } from './useHotkeyState';
import { useHotkey } from './useHotkeys';

let stopHotkeys: (() => void) | undefined;
beforeEach(() => {
  stopHotkeys = startHotkeys();
});
// Without this, the listeners of earlier tests would stay and one press could run a callback
// several times.
afterEach(() => stopHotkeys?.());

const CATALOGUE: AppHotkeys = { 'app:search': { label: 'البحث', hotkey: 'Mod+K' } };

it('lets people choose other keys for a hotkey of the application', async () => {
  const user = userEvent.setup();
  const onSearch = vi.fn();
  const { result, unmount } = renderHook(
    () => {
      const custom = useCustomHotkeys();
      useHotkey('app:search', onSearch);
      return {
        ...custom,
        ...useHotkeyRecorder({ onRecord: (hotkey) => custom.setCustomHotkey('app:search', hotkey) }),
        list: useAppHotkeyList(),
        format: useFormatForDisplay(),
        isHinted: useHotkeyHint('app:search'),
      };
    },
    {
      // The option changes what is displayed, "⌘K", while presses are matched by the platform of
      // the keyboard module, where Control is "Mod".
      wrapper: ({ children }) => (
        <HotkeysProvider appHotkeys={CATALOGUE} defaultOptions={{ platform: 'mac' }}>
          {children}
        </HotkeysProvider>
      ),
    },
  );
  const { setCustomHotkey, resetCustomHotkey, startRecording } = result.current;
  /** How often the search was opened by both combinations, one after the other. */
  const press = async () => {
    // Clearing first makes the counts belong to this call alone: [1, 0] means that Control+K
    // opened the search and Alt+S did not.
    onSearch.mockClear();
    await user.keyboard('{Control>}k{/Control}');
    const first = onSearch.mock.calls.length;
    await user.keyboard('{Alt>}s{/Alt}');
    return [first, onSearch.mock.calls.length - first];
  };
  expect(result.current.list).toEqual([{ name: 'app:search', label: 'البحث', hotkey: 'Mod+K', isActive: true }]);
  expect(result.current.format('Mod+K')).toBe('⌘K');
  await user.keyboard('{Control>}');
  expect(result.current.isHinted).toBe(true);
  await user.keyboard('{/Control}');
  expect(result.current.isHinted).toBe(false);
  expect(await press()).toEqual([1, 0]);

  // The first combination ends this recording and becomes the custom hotkey. The recorder leaves
  // its scope within that same press, so what still holds the search back is `preventDefault`: the
  // manager ignores a press that was already dealt with.
  act(startRecording);
  onSearch.mockClear();
  await user.keyboard('{Control>}k{/Control}');
  expect(onSearch).not.toHaveBeenCalled();
  act(startRecording);
  await user.keyboard('{Alt>}s{/Alt}');
  expect(await press()).toEqual([0, 1]);
  // Null is a choice of its own: the hotkey stays in the list but has no keys, so it is inactive.
  // Only removing the choice brings back the catalogue's "Mod+K".
  act(() => setCustomHotkey('app:search', null));
  expect(await press()).toEqual([0, 0]);
  expect(result.current.list).toMatchObject([{ hotkey: null, isActive: false }]);
  act(() => resetCustomHotkey('app:search'));
  expect(await press()).toEqual([1, 0]);
  unmount();
  expect(await press()).toEqual([0, 0]);
});

it.each<[string, () => unknown]>([
  ['useAppHotkeys', useAppHotkeys],
  ['useAppHotkeyList', useAppHotkeyList],
  ['useCustomHotkeys', useCustomHotkeys],
])('%s says that it lacks a catalogue', (name, useHook) => {
  // React logs errors thrown while rendering; the expected ones would clutter the output.
  vi.spyOn(console, 'error').mockImplementation(() => {});
  expect(() => renderHook(useHook, { wrapper: HotkeysProvider })).toThrow(
    `${name} requires a HotkeysProvider with an appHotkeys prop`,
  );
  vi.restoreAllMocks();
});

it('lets people try combinations until they take one', async () => {
  const user = userEvent.setup();
  const onRecord = vi.fn();
  const { result } = renderHook(
    () => ({ ...useHotkeyRecorder({ onRecord }), scopes: useHotkeyScopesState(), codes: useHeldKeyCodes() }),
    {
      wrapper: ({ children }) => (
        <HotkeysProvider defaultOptions={{ hotkeyRecorder: { isCommittedByHand: true } }}>{children}</HotkeysProvider>
      ),
    },
  );
  const { startRecording, stopRecording, cancelRecording, commitRecording } = result.current;
  act(startRecording);
  // Control stays down while J is released, so one code is left. Control by itself adds no step,
  // as a press of a modifier alone means no hotkey.
  await user.keyboard('{Control>}j');
  expect(result.current).toMatchObject({ scopes: ['recording'], codes: ['ControlLeft'], steps: ['Mod+J'] });
  await user.keyboard('{/Control}{F2}');
  // Stopping ends the listening but keeps the steps. F3 is therefore not heard, and the commit
  // still finds F2 as the latest.
  act(stopRecording);
  await user.keyboard('{F3}');
  expect(result.current).toMatchObject({ isRecording: false, scopes: [], steps: ['Mod+J', 'F2'] });
  act(commitRecording);
  expect(onRecord.mock.calls).toEqual([['F2']]);

  act(startRecording);
  await user.keyboard('{F4}');
  act(cancelRecording);
  // Cancelling has emptied the steps, so this commit finds nothing: F2 stays the recorded hotkey
  // and `onRecord` is not called again.
  act(commitRecording);
  expect(result.current).toMatchObject({ isRecording: false, steps: [], recordedHotkey: 'F2' });
  expect(onRecord).toHaveBeenCalledOnce();
});

it('records also what presses the button that has the focus', async () => {
  const user = userEvent.setup();
  const onRecord = vi.fn();
  const onPress = vi.fn();
  const { result } = renderHook(() => useHotkeyRecorder({ onRecord }), {
    wrapper: ({ children }) => (
      <>
        <Pressable role="button" aria-label="تغيير" onPress={onPress} />
        {children}
      </>
    ),
  });
  act(() => screen.getByRole('button').focus());
  // Enter and Space would normally press the focused button; the recorder prevents that. Each
  // round starts anew because the first combination ends a recording.
  for (const keys of ['{Enter}', ' ', '{Control>}{Enter}{/Control}']) {
    act(result.current.startRecording);
    await user.keyboard(keys);
  }
  expect(onRecord.mock.calls.flat()).toEqual(['Enter', ' ', 'Mod+Enter']);
  expect(onPress).not.toHaveBeenCalled();
});
