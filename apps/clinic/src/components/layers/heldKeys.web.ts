/**
 * People type on while a form still opens. What they type is in one of four states:
 *
 * - `free`: it goes to what has the focus. Nothing here listens.
 * - `waiting`: nothing can take it yet, and somebody holds it (`holdKeys`).
 * - `returning`: nobody holds it any more. `pressHeldKeys` presses it again, one key after the other, and what is typed
 *   meanwhile joins the end of the queue.
 * - `dropped`: what should have taken it never came, or is gone. Nothing else gets it, nor what is typed on without a
 *   pause or a press: the last digits of an amount are another amount.
 */
type State = 'free' | 'waiting' | 'returning' | 'dropped';

export const held = {
  state: 'free' as State,
  events: [] as Event[],
  /** Who holds them. */
  holders: new Set<() => void>(),
  /** The event that is pressed again right now, and goes through. */
  pressed: undefined as Event | undefined,
  /** Comes with the layers. */
  giveBack: () => dropKeys(),
};

/** The Arabic keyboard has one key for the two letters "لا". Other keys have a name in Latin letters. */
export const isCharacter = (key: string) => key.length === 1 || !/^[A-Z]/.test(key);

/** What waits besides letters. Other shortcuts, Escape and input methods never do. */
const EDITING = /^(Enter|Tab|Backspace|Delete|Home|End|Arrow.+)$/;
/** Alt+ArrowDown opens the picker of a field, and Ctrl+Enter saves: before what was typed earlier, both would lose it. */
const isShortcut = ({ key, ctrlKey, altKey, metaKey }: KeyboardEvent) =>
  (ctrlKey || altKey || metaKey) && key !== 'Enter' && !(altKey && key === 'ArrowDown');
const PRESSES = ['keydown', 'keypress', 'keyup'] as const;
/** Keys that were pressed before are let go where they were pressed. */
const down = new Set<string>();

/** Whoever hasn't pressed a key for so long begins anew. */
const PAUSE_MS = 1000;
let lastAt = 0;

const hold = (event: KeyboardEvent) => {
  const { type, key, timeStamp } = event;
  if (event === held.pressed || isShortcut(event) || event.isComposing) return;
  if (key === 'Escape') held.events = [];
  const isTyped = isCharacter(key);
  if (!isTyped && !EDITING.test(key)) return;
  if (type === 'keydown') {
    const isNew = timeStamp - lastAt > PAUSE_MS;
    lastAt = timeStamp;
    if (isNew) beginAnew();
    if (held.state === 'free') return;
    down.add(key);
  }
  if (type === 'keyup' && !down.delete(key)) return;
  event.stopImmediatePropagation();
  // A refused key would never tell its character, which comes by `keypress`. A space presses a button by its `keyup`.
  if (!isTyped || type !== 'keydown') event.preventDefault();
  if (held.state !== 'dropped') held.events.push(event);
};

export const enter = (state: State) => {
  held.state = state;
  for (const type of PRESSES) {
    if (state === 'free') window.removeEventListener(type, hold, true);
    else window.addEventListener(type, hold, true);
  }
};

const beginAnew = () => {
  if (held.state === 'dropped') enter(held.holders.size > 0 ? 'waiting' : 'free');
};

export const dropKeys = () => {
  held.holders.clear();
  held.events = [];
  enter('dropped');
  window.addEventListener('pointerdown', beginAnew, { capture: true, once: true });
};

/** Keys wait until the returned function is called. `first` is one that came before. */
export const holdKeys = (first?: unknown) => {
  const release = () => {
    if (!held.holders.delete(release) || held.holders.size > 0 || held.state !== 'waiting') return;
    enter('returning');
    held.giveBack();
  };
  held.holders.add(release);
  if (first) held.events.unshift(first as KeyboardEvent);
  if (held.state !== 'dropped') enter('waiting');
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

/** One that has closed is still drawn while it fades out. */
export const OPEN_LAYERS = ':is([role$="dialog"], [role="menu"]):not([data-state="closed"])';

/**
 * Called by a press that opens a layer: its code may still have to be loaded. Meanwhile a menu that held the button may
 * give the focus back to the page.
 */
export const holdUntilOpen = () => {
  const others = [...document.querySelectorAll(OPEN_LAYERS)];
  holdUntilFocus((focused) => {
    const layer = focused.closest(OPEN_LAYERS);
    return layer !== null && !others.includes(layer);
  });
};
