import { keyboard } from '#/device/keyboard';
import { createLogger } from '#/library/logging/createLogger';
import { pause } from '#/utils/pause';
import { dropKeys, enter, held, isCharacter } from './heldKeys.web';

const logger = createLogger('pressHeldKeys');

const STOPS = 'a, button, input, textarea, [tabindex]';

const moveFocus = (from: Element, isBack: boolean) => {
  const all = (from.closest('[role$="dialog"]') ?? document).querySelectorAll<HTMLElement>(STOPS);
  const side = isBack ? Node.DOCUMENT_POSITION_PRECEDING : Node.DOCUMENT_POSITION_FOLLOWING;
  const beside = [...all].filter((other) => other.tabIndex >= 0 && from.compareDocumentPosition(other) & side);
  if (isBack) beside.reverse();
  for (const next of beside) {
    // What is disabled, inert or hidden leaves the focus where it is. Only the browser knows all such cases.
    next.focus();
    if (document.activeElement !== from) break;
  }
  if (document.activeElement instanceof HTMLInputElement) document.activeElement.select();
};

/** Where a key leads within a text, as `Selection.modify` calls it. */
const MOVES: Record<string, [direction: string, by: string]> = {
  ArrowLeft: ['left', 'character'],
  ArrowRight: ['right', 'character'],
  ArrowUp: ['backward', 'line'],
  ArrowDown: ['forward', 'line'],
  Home: ['backward', 'lineboundary'],
  End: ['forward', 'lineboundary'],
};

const edit = (key: string, isExtending: boolean) => {
  if (key === 'Backspace') document.execCommand('delete');
  else if (key === 'Delete') document.execCommand('forwardDelete');
  else if (MOVES[key]) getSelection()?.modify(isExtending ? 'extend' : 'move', ...MOVES[key]);
};

/** The key that went down last: where, and whether a component has taken it. */
let last: { key: string; target: Element; isTaken: boolean } | undefined;

/** What a browser does by itself with a key that no component has taken. */
const actByDefault = (target: HTMLElement, { type, key, shiftKey, ctrlKey, altKey, metaKey }: KeyboardEvent) => {
  const isDown = type === 'keydown';
  if (type === 'keyup') {
    // The space bar presses a button by coming up, but only where it went down.
    const isPress = key === ' ' && last?.key === ' ' && last.target === target && !last.isTaken;
    if (isPress && target.matches('button')) target.click();
  } else if (isDown && key === 'Tab') moveFocus(target, shiftKey);
  else if (isDown && key === 'Enter' && target.matches('a, button')) target.click();
  // Without a field, the commands would change the last one that had the focus.
  else if (!keyboard.isTyping() || ctrlKey || altKey || metaKey) return;
  else if (!isDown) document.execCommand('insertText', false, key);
  else if (key !== 'Enter') edit(key, shiftKey);
  else if (target.matches('textarea')) document.execCommand('insertText', false, '\n');
};

const pressKey = async (event: KeyboardEvent) => {
  const { type, key } = event;
  // A letter that a component has taken is not written.
  if (type === 'keypress' && last?.isTaken && isCharacter(last.key)) return;
  held.pressed = new KeyboardEvent(type, event);
  const isTaken = document.activeElement?.dispatchEvent(held.pressed) === false;
  // Components have moved the focus by then, as they have when a browser goes on.
  await undefined;
  const target = document.activeElement as HTMLElement;
  if (type === 'keydown') last = { key, target, isTaken };
  if (!isTaken) actByDefault(target, event);
};

const MOUSE = ['pointerdown', 'mousedown', 'click'];

let isClickHeld = false;

/** Whoever has typed an amount and clicks on "save" must not overtake its last digits. */
const holdClick = (event: Event) => {
  if (!event.isTrusted) return;
  if (event.type === 'pointerdown') isClickHeld = held.events.length > 0;
  if (!isClickHeld) return;
  event.stopImmediatePropagation();
  event.preventDefault();
  if (event.type === 'click') held.events.push(event);
};

const click = (event: Event) => {
  const target = event.target as Element;
  target.closest<HTMLElement>(STOPS)?.focus();
  target.dispatchEvent(new MouseEvent('click', event));
};

/** What had the focus was removed, and nobody knows for which field the next keys are. */
const isFocusLost = (focused: Element | null) =>
  focused?.isConnected === false && document.activeElement?.matches('body, [role$="dialog"]');

const pressAll = async () => {
  await pause(0);
  let focused: Element | null = null;
  while (held.state === 'returning' && held.events[0]) {
    if (isFocusLost(focused)) return dropKeys();
    const event = held.events.shift();
    if (event instanceof KeyboardEvent) await pressKey(event);
    else if (event) click(event);
    focused = document.activeElement;
    // What Enter and Tab lead to may take a moment. Between letters, a busy page would take as long each time.
    if (!(event instanceof KeyboardEvent && isCharacter(event.key))) await pause(0);
  }
  if (held.state === 'returning') enter('free');
};

let isPressing = false;

/** Gives the keys that have waited to what has the focus now, in their order. */
const pressHeldKeys = async () => {
  if (isPressing) return;
  isPressing = true;
  // Also while nothing waits: on a busy page the first keys come during the pause.
  for (const type of MOUSE) window.addEventListener(type, holdClick, true);
  try {
    await pressAll();
  } catch (error) {
    logger.error('Typed keys were lost', error);
    // Otherwise no key would ever go through again.
    dropKeys();
  } finally {
    for (const type of MOUSE) window.removeEventListener(type, holdClick, true);
    isPressing = false;
  }
};

held.giveBack = () => void pressHeldKeys();
