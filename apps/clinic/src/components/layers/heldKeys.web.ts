/** The Arabic keyboard has one key for the two letters "لا". Other keys have a name in Latin letters. */
export const isCharacter = (key: string) => key.length === 1 || !/^[A-Z]/.test(key);

/** What waits besides letters. Shortcuts, Escape and input methods never do. */
const EDITING = /^(Enter|Tab|Backspace|Delete|Arrow(Up|Down))$/;
const PRESSES = ['keydown', 'keypress', 'keyup'] as const;

/** The keys that wait; `isOff` while one of them is pressed again by `giveBack`, which comes with the layers' code. */
export const held = {
  holders: 0,
  isOff: false,
  events: [] as KeyboardEvent[],
  giveBack: () => stopHolding(),
};
/** Keys that were pressed before are let go where they were pressed. */
const pressed = new Set<string>();

const hold = (event: KeyboardEvent) => {
  const { type, key } = event;
  if (held.isOff || event.ctrlKey || event.altKey || event.metaKey || event.isComposing) return;
  if (key === 'Escape') held.events = [];
  const isTyped = isCharacter(key);
  if (!isTyped && !EDITING.test(key)) return;
  if (type === 'keydown') pressed.add(key);
  if (type === 'keyup' && !pressed.delete(key)) return;
  event.stopImmediatePropagation();
  // A refused key would never tell its character, which comes by `keypress`. A space presses a button by its `keyup`.
  if (!isTyped || type !== 'keydown') event.preventDefault();
  held.events.push(event);
};

/** Forgets what has waited: nothing will come that could take it, and other buttons must not get it. */
export const stopHolding = () => {
  held.events = [];
  for (const type of PRESSES) window.removeEventListener(type, hold, true);
};

/**
 * While nothing can take what is typed, the keys wait for whatever has the focus then. So people may type on while a
 * form still opens, or a search still runs whose first result they have chosen. `first` is a key that came before.
 */
export const holdKeys = (first?: unknown) => {
  held.holders++;
  if (first) held.events.unshift(first as KeyboardEvent);
  for (const type of PRESSES) window.addEventListener(type, hold, true);
  let isOver = false;
  return () => {
    if (isOver) return;
    isOver = true;
    held.holders--;
    held.giveBack();
  };
};

/** A slow computer takes some seconds to load and draw a form. */
const LONGEST_OPENING_MS = 10_000;

/** For what moves the focus in a moment, as a menu does that closes. */
export const holdUntilFocus = (isMeant = (_focused: Element) => true) => {
  const release = holdKeys();
  const end = () => {
    clearTimeout(timer);
    window.removeEventListener('focusin', note);
    window.removeEventListener('pointerdown', giveUp, true);
    release();
  };
  const giveUp = () => {
    held.events = [];
    end();
  };
  const note = ({ target }: FocusEvent) => isMeant(target as Element) && end();
  const timer = setTimeout(giveUp, LONGEST_OPENING_MS);
  window.addEventListener('focusin', note);
  // Whoever presses something else doesn't wait any more.
  window.addEventListener('pointerdown', giveUp, true);
  return end;
};

const LAYERS = '[role$="dialog"], [role="menu"]';

/**
 * Called by a press that opens a layer: its code may still have to be loaded. Meanwhile a menu that held the button may
 * give the focus back to the page.
 */
export const holdUntilOpen = () => {
  const others = [...document.querySelectorAll(`:is(${LAYERS}):not([data-state="closed"])`)];
  holdUntilFocus((focused) => {
    const layer = focused.closest(LAYERS);
    return layer !== null && !others.includes(layer);
  });
};
