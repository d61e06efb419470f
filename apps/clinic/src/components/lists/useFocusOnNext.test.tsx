/*
 * Removes two of three chairs by keyboard and checks which button has the focus afterwards. A row
 * goes either at once or after a confirmation in a modal, so the test covers both a focused row
 * and one that has opened a question.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { expect, it } from 'vitest';
import { Button, ButtonText } from '../Button';
import { Modal } from '../layers/Modal';
import { ShortList } from './ShortList';

function Chairs({ isAsked }: { isAsked: boolean }) {
  const [chairs, setChairs] = useState(['الأول', 'الثاني', 'الثالث']);
  const [leaving, setLeaving] = useState<string>();
  const archive = (chair: string | undefined) => {
    setChairs(chairs.filter((other) => other !== chair));
    setLeaving(undefined);
  };
  return (
    <>
      <ShortList>
        {chairs.map((chair) => (
          <div key={chair}>
            <Button aria-label={`تعديل: ${chair}`} />
            <Button aria-label={`أرشفة: ${chair}`} onPress={() => (isAsked ? setLeaving(chair) : archive(chair))} />
          </div>
        ))}
      </ShortList>
      <Modal isOpen={leaving !== undefined} onClose={() => setLeaving(undefined)} title="سؤال" placement="center">
        <Button onPress={() => archive(leaving)}>
          <ButtonText>نعم</ButtonText>
        </Button>
      </Modal>
    </>
  );
}

it.each([
  ['at once', false],
  ['after a question', true],
])(
  'moves the focus from a row that is removed %s to the next one, and from the last to the one before',
  async (_, isAsked) => {
    const user = userEvent.setup();
    render(<Chairs isAsked={isAsked} />);
    // Both steps share one render: the second starts with two rows, the third chair being last, so
    // the focus must go back to the first.
    for (const [chair, next] of [
      ['الثاني', 'الثالث'],
      ['الثالث', 'الأول'],
    ]) {
      screen.getByRole('button', { name: `أرشفة: ${chair}` }).focus();
      // A key press keeps `:focus-visible`, without which the hook leaves the focus alone when a
      // row goes at once.
      await user.keyboard('{Enter}');
      if (isAsked) {
        (await screen.findByRole('button', { name: 'نعم' })).focus();
        await user.keyboard('{Enter}');
      }
      // Polled because the hook moves the focus in a timeout, after the row has gone.
      await expect.poll(() => document.activeElement?.getAttribute('aria-label')).toBe(`أرشفة: ${next}`);
    }
  },
);
