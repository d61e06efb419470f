/** The Arabic keyboard has one key for the two letters "لا". Other keys have a name in Latin letters. */
export const isCharacter = (key: string) => key.length === 1 || !/^[A-Z]/.test(key);

/** What waits besides letters. Shortcuts, Escape and input methods never do. */
const EDITING = /^(Enter|Tab|Backspace|Delete|Arrow(Up|Down))$/;
const PRESSES = ['keydown', 'keypress', 'keyup'] as const;

/** `events` wait until nobody holds them; `isOff` while `giveBack`, which comes with the layers, presses one again. */
export const held = {
  holders: new Set<() => void>(),
  isOff: false,
  events: [] as Event[],
  giveBack: () => dropKeys(),
};
/** Keys that were pressed before are let go where they were pressed. */
const pressed = new Set<string>();

/** Whoever hasn't pressed a key for so long begins anew. */
const PAUSE_MS = 1000;
let lastAt = 0;
let isDropping = false;

const hold = (event: KeyboardEvent) => {
  const { type, key, timeStamp } = event;
  if (held.isOff || event.ctrlKey || event.altKey || event.metaKey || event.isComposing) return;
  if (key === 'Escape') held.events = [];
  const isTyped = isCharacter(key);
  if (!isTyped && !EDITING.test(key)) return;
  if (type === 'keydown') {
    const isNew = timeStamp - lastAt > PAUSE_MS;
    lastAt = timeStamp;
    if (isNew && beginAnew()) return;
    pressed.add(key);
  }
  if (type === 'keyup' && !pressed.delete(key)) return;
  event.stopImmediatePropagation();
  // A refused key would never tell its character, which comes by `keypress`. A space presses a button by its `keyup`.
  if (!isTyped || type !== 'keydown') event.preventDefault();
  if (!isDropping) held.events.push(event);
};

/** Lets keys through again. */
export const letGo = () => {
  if (!isDropping) for (const type of PRESSES) window.removeEventListener(type, hold, true);
};

/** Ends what `dropKeys` began. Returns whether keys go through from now on. */
const beginAnew = () => {
  if (!isDropping) return false;
  isDropping = false;
  if (held.holders.size > 0) return false;
  letGo();
  return true;
};

/**
 * Forgets what has waited: nothing will come that could take it, and other buttons must not get it. Neither must they
 * get what is typed on without a pause or a press: the last digits of an amount are another amount.
 */
export const dropKeys = () => {
  held.holders.clear();
  held.events = [];
  isDropping = true;
  window.addEventListener('pointerdown', beginAnew, { capture: true, once: true });
};

/**
 * While nothing can take what is typed, the keys wait for whatever has the focus then. So people may type on while a
 * form still opens, or a search still runs whose first result they have chosen. `first` is a key that came before.
 */
export const holdKeys = (first?: unknown) => {
  const release = () => {
    if (held.holders.delete(release)) held.giveBack();
  };
  held.holders.add(release);
  if (first) held.events.unshift(first as KeyboardEvent);
  for (const type of PRESSES) window.addEventListener(type, hold, true);
  return release;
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
  const giveUp = (press?: Event) => {
    if (press) held.events = [];
    else if (held.holders.has(release)) dropKeys();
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
