import { pause } from '#/utils/pause';
import { held, isCharacter, stopHolding } from './heldKeys.web';

const moveFocus = (from: Element, isBack: boolean) => {
  const all = (from.closest('[role="dialog"]') ?? document).querySelectorAll<HTMLElement>(
    'a, button, input, textarea, [tabindex]',
  );
  const side = isBack ? Node.DOCUMENT_POSITION_PRECEDING : Node.DOCUMENT_POSITION_FOLLOWING;
  const beside = [...all].filter(
    (other) => other.tabIndex >= 0 && other.checkVisibility() && from.compareDocumentPosition(other) & side,
  );
  const next = beside.at(isBack ? -1 : 0);
  next?.focus();
  if (next instanceof HTMLInputElement) next.select();
};

/** Presses a key again, with what the browser itself would do then. */
const press = async (event: KeyboardEvent) => {
  const { type, key } = event;
  held.isOff = true;
  const isLeft = document.activeElement?.dispatchEvent(new KeyboardEvent(type, event));
  held.isOff = false;
  if (!isLeft) return;
  // Components have moved the focus by then, as they have when a browser goes on.
  await undefined;
  const target = document.activeElement as HTMLElement;
  const isButton = target.matches('button, a');
  if (isButton && (type === 'keydown' ? key === 'Enter' : type === 'keyup' && key === ' ')) target.click();
  else if (type === 'keypress') document.execCommand('insertText', false, key);
  else if (type !== 'keydown') return;
  else if (key === 'Tab') moveFocus(target, event.shiftKey);
  else if (key === 'Backspace') document.execCommand('delete');
  else if (key === 'Delete') document.execCommand('forwardDelete');
};

let isPressing = false;

/** Gives the keys that have waited to what has the focus now, in their order. */
const pressHeldKeys = async () => {
  if (isPressing) return;
  isPressing = true;
  await pause(0);
  while (held.holders === 0 && held.events[0]) {
    const event = held.events.shift() as KeyboardEvent;
    await press(event);
    // What Enter and Tab lead to may take a moment. Between letters, a busy page would take as long each time.
    if (!isCharacter(event.key)) await pause(0);
  }
  isPressing = false;
  if (held.holders === 0) stopHolding();
};

held.giveBack = () => void pressHeldKeys();
