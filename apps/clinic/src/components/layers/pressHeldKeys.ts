import { keyboard } from '#/device/keyboard';
import { pause } from '#/utils/pause';
import { dropKeys, held, isCharacter, letGo } from './heldKeys.web';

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
const pressKey = async (event: KeyboardEvent) => {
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
  else if (type === 'keydown' && key === 'Tab') moveFocus(target, event.shiftKey);
  // The commands would change the last field that had the focus.
  else if (!keyboard.isTyping()) return;
  else if (type === 'keypress') document.execCommand('insertText', false, key);
  else if (type !== 'keydown') return;
  else if (key === 'Backspace') document.execCommand('delete');
  else if (key === 'Delete') document.execCommand('forwardDelete');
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
  target.closest<HTMLElement>('a, button, input, textarea, [tabindex]')?.focus();
  target.dispatchEvent(new MouseEvent('click', event));
};

/** What had the focus was removed, and nobody knows for which field the next keys are. */
const isFocusLost = (focused: Element | null) =>
  focused?.isConnected === false && document.activeElement?.matches('body, [role$="dialog"]');

let isPressing = false;

/** Gives the keys that have waited to what has the focus now, in their order. */
const pressHeldKeys = async () => {
  if (isPressing) return;
  isPressing = true;
  // Also while nothing waits: on a busy page the first keys come during the pause.
  for (const type of MOUSE) window.addEventListener(type, holdClick, true);
  await pause(0);
  let focused: Element | null = null;
  while (held.holders.size === 0 && held.events[0]) {
    if (isFocusLost(focused)) {
      dropKeys();
      break;
    }
    const event = held.events.shift();
    if (event instanceof KeyboardEvent) await pressKey(event);
    else if (event) click(event);
    focused = document.activeElement;
    // What Enter and Tab lead to may take a moment. Between letters, a busy page would take as long each time.
    if (!(event instanceof KeyboardEvent && isCharacter(event.key))) await pause(0);
  }
  for (const type of MOUSE) window.removeEventListener(type, holdClick, true);
  isPressing = false;
  if (held.holders.size === 0) letGo();
};

held.giveBack = () => void pressHeldKeys();
