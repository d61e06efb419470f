/*
 * Tests matching, recording and display of hotkeys against a fake keyboard. The manager is started
 * once and hands its key-down handler to `device.press`, so a test sends a press by calling that
 * directly. `screen` stands for a component that is mounted throughout a test; its bindings and
 * the fake's settings are renewed before each one, because both are shared.
 */
import { afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import type { Keyboard, KeyPress } from '#/device/keyboard';
import { createFormatForDisplay } from './formatForDisplay';
import { isPressOf } from './hotkey';
import { createHotkeyBindings, getHotkeyManager, type HotkeyDefinition, startHotkeys } from './hotkeyManager';
import { hotkeyOf } from './hotkeyOf';
import { matchesHeldModifiers } from './matchesHeldModifiers';

/**
 * The mock below is hoisted above the imports, so the object that it returns must exist just as
 * early.
 */
const device = vi.hoisted(() => ({
  keyboard: {
    platform: 'windows',
    isTyping: () => false,
    isLayerOpen: () => false,
    readLayout: async () => null,
  } as unknown as Keyboard,
  press: (_press: KeyPress) => {},
}));
vi.mock('#/device/keyboard', () => ({ keyboard: device.keyboard }));

const press = (key: string, code: string, held: Partial<KeyPress> = {}): KeyPress => ({
  key,
  code,
  ctrlKey: false,
  metaKey: false,
  altKey: false,
  shiftKey: false,
  repeat: false,
  defaultPrevented: false,
  preventDefault: () => {},
  ...held,
});

/**
 * Uses each hotkey as its own combination, since these tests bind keys directly and have no
 * application names to resolve.
 */
const keys = (...definitions: HotkeyDefinition[]) =>
  definitions.map((definition) => ({ ...definition, combination: definition.hotkey }));
const screen = createHotkeyBindings();
const search = vi.fn();
beforeAll(() => {
  // Must be in place before `startHotkeys`, which calls `listen` only if there is one.
  device.keyboard.listen = ({ onDown }) => {
    device.press = onDown;
    return () => {};
  };
  startHotkeys();
});
beforeEach(() => {
  device.keyboard.platform = 'windows';
  search.mockClear();
  device.keyboard.isTyping = () => false;
  device.keyboard.isLayerOpen = () => false;
  screen.update(keys({ hotkey: 'Mod+K', callback: search }, { hotkey: '/', callback: search }));
});
afterEach(screen.destroy);

// On the Arabic layout the place `KeyK` matches, though the typed letter does not. Shift is
// disregarded for a sign, so "/" typed with Shift+7 counts as no modifiers, but it counts for a
// letter: Control+Shift+K holds two modifiers where "Mod+K" wants one.
it.each([
  ['answers Control and K', press('k', 'KeyK', { ctrlKey: true }), 1],
  ['answers the same keys on an Arabic layout', press('ن', 'KeyK', { ctrlKey: true }), 1],
  ['ignores K alone', press('k', 'KeyK'), 0],
  ['ignores one modifier too many', press('K', 'KeyK', { ctrlKey: true, shiftKey: true }), 0],
  ['answers a slash', press('/', 'Slash'), 1],
  ['answers a slash that takes Shift', press('/', 'Digit7', { shiftKey: true }), 1],
  ['ignores what something else has dealt with', press('/', 'Slash', { defaultPrevented: true }), 0],
])('%s', (_, event, calls) => {
  device.press(event);
  expect(search).toHaveBeenCalledTimes(calls);
});

// Each hotkey here fits its press, so the zeros come from the typing rule alone. Control with Alt
// is taken as typing on Windows, as is Alt alone on a Mac, and Control+A is kept for the field by
// its place, `KeyA`, whatever letter the layout gives.
it.each<[string, string, KeyPress, Keyboard['platform'], number]>([
  ['answers a shortcut', 'Mod+K', press('k', 'KeyK', { ctrlKey: true }), 'windows', 1],
  ['answers a shortcut on a Mac', 'Mod+K', press('k', 'KeyK', { metaKey: true }), 'mac', 1],
  ['leaves "/" alone', '/', press('/', 'Slash'), 'windows', 0],
  ['lets the whole text be chosen', 'Mod+A', press('ش', 'KeyA', { ctrlKey: true }), 'windows', 0],
  ['lets a word be taken away', 'Mod+Backspace', press('Backspace', 'Backspace', { metaKey: true }), 'mac', 0],
  ['lets AltGr type', 'Ctrl+Alt+E', press('€', 'KeyE', { ctrlKey: true, altKey: true }), 'windows', 0],
  ['lets Option type', 'Alt+E', press('´', 'KeyE', { altKey: true }), 'mac', 0],
])('%s while somebody types', (_, hotkey, event, platform, calls) => {
  screen.update(keys({ hotkey, callback: search }));
  device.keyboard.platform = platform;
  device.keyboard.isTyping = () => true;
  device.press(event);
  expect(search).toHaveBeenCalledTimes(calls);
});

// One press would type and the other is a command; the layer stops both, although no field has the
// focus.
it.each([press('/', 'Slash'), press('k', 'KeyK', { ctrlKey: true })])('runs no hotkey under an open layer', (event) => {
  device.keyboard.isLayerOpen = () => true;
  device.press(event);
  expect(search).not.toHaveBeenCalled();
});

it('runs the hotkey of the latest screen, and none once that is gone', () => {
  const other = createHotkeyBindings();
  const answer = vi.fn();
  // Bound after `screen`, so it is found first, as the search runs from the latest binding back.
  other.update(keys({ hotkey: '/', callback: answer }));
  device.press(press('/', 'Slash'));
  // A disabled hotkey does not block the ones before it: the next slash goes to `screen`, which
  // makes the counts one and one.
  other.update(keys({ hotkey: '/', callback: answer, options: { enabled: false } }));
  device.press(press('/', 'Slash'));
  expect([answer.mock.calls.length, search.mock.calls.length]).toEqual([1, 1]);
  other.destroy();
  screen.destroy();
  device.press(press('/', 'Slash'));
  expect(search).toHaveBeenCalledOnce();
  expect(getHotkeyManager().hasActiveRegistration('/')).toBe(false);
});

it('names hotkeys as the keyboard does', () => {
  // Maps a place to what is printed there: "A" sits at `KeyA`, where this keyboard shows "q",
  // hence "Ctrl+Q". Without a layout the key's own name is used.
  const azerty = new Map([['KeyA', 'q']]);
  expect(
    createFormatForDisplay(
      () => 'mac',
      () => null,
    )('Mod+Shift+K'),
  ).toBe('⌘⇧K');
  expect(
    createFormatForDisplay(
      () => 'windows',
      () => azerty,
    )('Mod+A'),
  ).toBe('Ctrl+Q');
});

it.each([
  ['Mod+ArrowUp', 'Ctrl+↑'],
  ['Delete', 'Delete'],
  [' ', 'Space'],
])('names the key of %j', (hotkey, name) => {
  expect(
    createFormatForDisplay(
      () => 'windows',
      () => null,
    )(hotkey),
  ).toBe(name);
});

it('records the hotkey that a press means, whatever the layout types', () => {
  expect(hotkeyOf(press('ن', 'KeyK', { ctrlKey: true }), 'linux')).toBe('Mod+K');
});

// Shift is left out of a recorded sign, and a plus at the end is read as the key itself: "Mod++"
// is "Mod" and "+", not an empty key.
it.each([
  [press('+', 'Equal', { ctrlKey: true, shiftKey: true }), 'Mod++', 'Ctrl++'],
  [press('?', 'Slash', { shiftKey: true }), '?', '?'],
])('records a hotkey of a sign so that it is found again', (held, hotkey, shown) => {
  expect(hotkeyOf(held, 'linux')).toBe(hotkey);
  expect(isPressOf(held, hotkey, 'linux')).toBe(true);
  expect(
    createFormatForDisplay(
      () => 'linux',
      () => null,
    )(hotkey),
  ).toBe(shown);
});

it('tells whether exactly the modifiers of a hotkey are held', () => {
  expect(matchesHeldModifiers('Mod+K', ['Control'], { platform: 'linux' })).toBe(true);
  expect(matchesHeldModifiers('Mod+K', ['Control', 'Shift'], { platform: 'linux' })).toBe(false);
  // Nothing held equals nothing needed, yet the answer is no: a hotkey without modifiers must not
  // count as matched while no key is down.
  expect(matchesHeldModifiers('/', [])).toBe(false);
});
