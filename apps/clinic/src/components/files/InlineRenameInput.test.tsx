/*
 * Checks how a renaming ends: by Enter, Escape or loss of focus. `show` renders the field with a
 * clock that stands still until `at` moves it, since the field treats an early blur differently
 * from a late one.
 */
import { act, cleanup, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, it, vi } from 'vitest';
import { InlineRenameInput } from './InlineRenameInput';

afterEach(() => {
  cleanup();
  vi.restoreAllMocks();
});

const show = () => {
  const now = vi.spyOn(performance, 'now').mockReturnValue(0);
  // Hears both endings, a name for a commit and null for a cancellation, so that its list of calls
  // also shows that there was just one.
  const told = vi.fn();
  render(
    <InlineRenameInput
      initialStem="أشعة"
      extension=".jpg"
      variant="grid"
      onCommit={(name) => told(name)}
      onCancel={() => told(null)}
    />,
  );
  return {
    told,
    // Looked up at each use, since the field may have been replaced by a new element meanwhile.
    field: () => screen.getByRole<HTMLTextAreaElement>('textbox'),
    at: (ms: number) => now.mockReturnValue(ms),
  };
};

it.each([
  ['a new name', '  بانوراما\nسفلية {Enter}{Enter}{Escape}', 'بانوراما سفلية.jpg'],
  ['the same name', ' أشعة {Enter}', null],
  ['Escape', 'بانوراما{Escape}{Enter}', null],
])('reports the end of the renaming once, and keeps the extension: %s', async (_case, typed, expected) => {
  const { told, field } = show();
  const user = userEvent.setup();
  await user.clear(field());
  // Splits before each brace: "a{Enter}{Escape}" gives "a", "{Enter}" and "{Escape}". The text is
  // pasted, so that its line break arrives as text and not as a press of Enter.
  const [text, ...keys] = typed.split(/(?=\{)/);
  await user.paste(text);
  await user.keyboard(keys.join(''));
  expect(told.mock.calls).toEqual([[expected]]);
});

it('shows an error until the name is changed, and cancels on blur if it is invalid', async () => {
  const { told, field, at } = show();
  const user = userEvent.setup();
  await user.clear(field());
  await user.keyboard('{Enter}');
  expect(screen.getByRole('alert').textContent).toContain('فارغ');
  // The slash makes this name invalid too, yet typing removes the message; the blur at 1000 ms,
  // well past the limit of 250, then cancels.
  await user.keyboard('أ/ب');
  expect(screen.queryByRole('alert')).toBeNull();
  at(1000);
  act(() => field().blur());
  expect(told.mock.calls).toEqual([[null]]);
});

it('takes the focus back from the menu that closes, but saves at the next blur', async () => {
  const { told, field, at } = show();
  at(100);
  act(() => field().blur());
  expect(document.activeElement).toBe(field());
  expect(told).not.toHaveBeenCalled();
  // The clock still says 100 ms, so the next blur saves because it is the second, not because it
  // is late.
  await userEvent.setup().keyboard('جديد');
  act(() => field().blur());
  expect(told.mock.calls).toEqual([['جديد.jpg']]);
});
