/*
 * Runs the queue of held keys against real DOM elements: keys are caught at the window, wait while
 * somebody holds them, and are then pressed again on what has the focus, or dropped. The import of
 * `pressHeldKeys` matters for its side effect: it sets `held.giveBack`, which by default only
 * drops the keys. The queue is shared by the whole module, so each test has to leave it free for
 * the next. Keys come back asynchronously, which is why results are polled.
 */
import { createEvent, fireEvent } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { holdKeys, holdUntilOpen } from './heldKeys.web';
import { holdUntilGone } from './holdUntilGone';
import './pressHeldKeys';

// What was dropped is forgotten by a press.
afterEach(() => {
  fireEvent.pointerDown(document.body);
  document.body.replaceChildren();
});

/**
 * Gives each button a layer of its own. The role on that parent is what `OPEN_LAYERS` matches, and
 * what the tests read to tell where a key arrived.
 */
const addButton = (role: string) => {
  const layer = document.body.appendChild(document.createElement('div'));
  layer.setAttribute('role', role);
  return layer.appendChild(document.createElement('button'));
};

it('keeps what is typed for the form that a menu opens, though the menu first gives the focus back', async () => {
  const heard: string[] = [];
  document.body.addEventListener('keydown', ({ key, target }) => {
    heard.push(`${key} ${(target as Element).parentElement?.role}`);
  });
  const opener = addButton('dialog');
  const entry = addButton('menu');
  entry.focus();
  // Remembers the dialog and the menu that are open now. The focus that returns to `opener`
  // therefore doesn't end the waiting.
  holdUntilOpen();
  fireEvent.keyDown(entry, { key: 'د' });
  opener.focus();
  fireEvent.keyDown(opener, { key: 'و' });
  // Opens the picker of the form's field.
  fireEvent.keyDown(opener, { key: 'ArrowDown', altKey: true });
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(heard).toEqual([]);
  // This dialog wasn't there when the waiting began, so its focus releases the keys, in the order
  // in which they were typed.
  addButton('dialog').focus();
  await expect.poll(() => heard).toEqual(['د dialog', 'و dialog', 'ArrowDown dialog']);
});

it('gives no part of an amount to other fields when the one that has the focus is replaced, until somebody presses one', async () => {
  const heard: string[] = [];
  const button = addButton('dialog');
  const panel = button.parentElement as HTMLElement;
  panel.tabIndex = -1;
  panel.addEventListener('keydown', ({ key }) => heard.push(key));
  // The timeout lets the button go while the queue pauses after Enter. Before it presses "1", it
  // finds the old button disconnected and the focus on the dialog, and drops the rest.
  button.addEventListener('click', () =>
    setTimeout(() => {
      button.remove();
      panel.focus();
    }),
  );
  button.focus();
  const release = holdKeys();
  for (const key of ['Enter', '1']) fireEvent.keyDown(button, { key });
  release();
  await expect.poll(() => button.isConnected).toBe(false);
  await new Promise((resolve) => setTimeout(resolve, 20));
  // Follows the earlier keys within a second, so it counts as part of the same amount and is
  // swallowed.
  fireEvent.keyDown(panel, { key: '5' });
  expect(heard).toEqual(['Enter']);
  fireEvent.pointerDown(panel);
  fireEvent.keyDown(panel, { key: '7' });
  expect(heard).toEqual(['Enter', '7']);
});

it('leads Tab past what a browser passes over, in both directions', async () => {
  document.body.innerHTML = `<div role="dialog">
    <input id="amount" />
    <button disabled>wallet</button>
    <fieldset disabled><input /></fieldset>
    <div role="radio" tabindex="-1"></div>
    <a>no link</a>
    <button id="date"></button>
  </div>`;
  const [amount, date] = ['amount', 'date'].map((id) => document.getElementById(id) as HTMLElement);
  const onPress = vi.fn();
  date?.addEventListener('click', onPress);
  amount?.focus();
  for (const [shiftKey, next] of [
    [false, date],
    [true, amount],
  ] as const) {
    const release = holdKeys();
    // The space bar comes up only when the next field has the focus, as it does under quick hands.
    fireEvent.keyDown(document.body, { key: ' ' });
    fireEvent.keyDown(document.body, { key: 'Tab', shiftKey });
    fireEvent.keyUp(document.body, { key: ' ' });
    release();
    await expect.poll(() => document.activeElement).toBe(next);
  }
  // When the space bar comes up, the key that went down last is Tab, so `actByDefault` doesn't
  // click the button, even where `date` has the focus by then.
  expect(onPress).not.toHaveBeenCalled();
});

it('lets keys through again after a fault, once somebody has paused', async () => {
  const field = addButton('dialog');
  field.focus();
  const next = field.parentElement?.appendChild(document.createElement('button'));
  // Makes `moveFocus` throw in the midst of giving back the Tab, so that `pressHeldKeys` has to
  // catch it and drop the keys.
  const focus = vi.spyOn(next as HTMLElement, 'focus').mockImplementation(() => {
    throw new Error('An old browser');
  });
  // False means that the key was held, as `hold` prevents the default of Tab. The time stamp is
  // set by hand because the pause is measured by it, not by a timer.
  const isFree = (timeStamp: number) => {
    const press = createEvent.keyDown(field, { key: 'Tab' });
    return fireEvent(field, Object.defineProperty(press, 'timeStamp', { value: timeStamp }));
  };
  const release = holdKeys();
  const now = performance.now();
  expect(isFree(now)).toBe(false);
  release();
  await expect.poll(() => focus).toHaveBeenCalled();
  // Swallowed keys count as typing, too: the first comes 900 ms after the last one and is refused,
  // the second 1100 ms after that, which is more than `PAUSE_MS`.
  expect([now + 900, now + 2000].map(isFree)).toEqual([false, true]);
});

it('gives what is typed while a form closes to the one that opens next, or else to nobody', async () => {
  const heard: string[] = [];
  document.body.addEventListener('keydown', ({ key, target }) => {
    heard.push(`${key} ${(target as Element).parentElement?.role}`);
  });
  const opener = document.body.appendChild(document.createElement('button'));
  opener.focus();
  const typeWhileClosing = async (first: string, second: string, open = () => {}) => {
    const closing = addButton('dialog').parentElement as HTMLElement;
    closing.dataset.state = 'closed';
    holdUntilGone(closing);
    fireEvent.keyDown(opener, { key: first });
    open();
    closing.remove();
    // One microtask is enough for the observer in `holdUntilGone` to notice the removal. The
    // second key then meets the state that this has left: `dropped` after "1", but still `waiting`
    // after "3".
    await undefined;
    fireEvent.keyDown(opener, { key: second });
  };
  await typeWhileClosing('1', '2');
  fireEvent.pointerDown(opener);
  // `holdUntilOpen` is a second holder, so the queue outlives the closing form and waits for the
  // next dialog.
  await typeWhileClosing('3', '4', holdUntilOpen);
  addButton('dialog').focus();
  await expect.poll(() => heard).toEqual(['3 dialog', '4 dialog']);
});

it('lets somebody type on in the search from which a form was opened, while that still fades out', () => {
  const closing = addButton('dialog').parentElement as HTMLElement;
  closing.dataset.state = 'closed';
  const search = document.body.appendChild(document.createElement('input'));
  search.focus();
  holdUntilGone(closing);
  // Backspace shows the difference, as a held one would be prevented. The `keydown` of a letter
  // isn't prevented even while it is held, so it would prove nothing.
  expect(fireEvent.keyDown(search, { key: 'Backspace' })).toBe(true);
});
