/*
 * Checks that a half-filled expense form survives a change from a narrow to a wide window,
 * although the button that opened it disappears.
 */
import { act, screen } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { ViewportProvider } from '#/components/viewport';
import { type UserContextValue, UserProvider } from '#/library/user/userContext';
import { openTestClinic } from '#test/openTestClinic';
import { TransactionsSide } from './TransactionsSide';
import { RecordMoneyProvider } from './useRecordMoney';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
});
afterEach(() => clinic.close());

/**
 * Holds the width as state, so that widening from 400 to 1400 renders the same tree again.
 * Mounting a second page at the new width would lose the text in any case and prove nothing.
 */
function Page() {
  const [width, setWidth] = useState(400);
  return (
    <UserProvider value={{ userId: 'me' } as UserContextValue}>
      <ViewportProvider width={width} height={800}>
        <button type="button" onClick={() => setWidth(1400)} data-testid="widen" />
        <RecordMoneyProvider>
          <TransactionsSide />
        </RecordMoneyProvider>
      </ViewportProvider>
    </UserProvider>
  );
}

it('keeps what was typed into a form while the window gets wider, and its button goes', async () => {
  const user = await clinic.show(<Page />);
  await user.click(await screen.findByTestId('record-expense-button'));
  // Looks the field up at each call: were it mounted anew by the widening, the last check would
  // read the new, empty field and not the old element.
  const notes = () => screen.getByTestId<HTMLTextAreaElement>('expense-notes');
  await screen.findByTestId('expense-notes');
  await user.type(notes(), 'إيجار');
  await act(async () => screen.getByTestId('widen').click());
  // Proves that the new width took effect; without this, the text might have stayed just because
  // nothing changed.
  expect(screen.queryByTestId('record-expense-button')).toBeNull();
  expect(notes().value).toBe('إيجار');
});
