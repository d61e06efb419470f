/*
 * Puts questions in the queue with `showAlert`, as the application does, and checks how
 * `QuestionHost` draws them.
 */
import { cleanup, render, screen } from '@testing-library/react';
import { afterEach, expect, it } from 'vitest';
import { showAlert } from '#/device/alert/index.web';
import { dismissQuestions } from '#/device/alert/questions';
import { QuestionHost } from './QuestionHost';

// The tests leave their questions unanswered. The host shows the first in the queue, so one left
// over would hide that of the next test.
afterEach(() => {
  cleanup();
  dismissQuestions();
});

// Compares whole classes, since a longer one such as `hover:bg-error-600` would also contain the
// text.
it.each(['destructive', 'careful'] as const)('fills only the button of a deletion with red: %s', (style) => {
  showAlert('هل أنت متأكد؟', undefined, [
    { text: 'إلغاء', style: 'cancel' },
    { text: 'متابعة', style },
  ]);
  render(<QuestionHost />);
  const look = screen.getByRole('button', { name: 'متابعة' }).className;
  expect(look.split(' ').includes('bg-error-600')).toBe(style === 'destructive');
});

it('tells screen readers, after the question, what the answer leads to', async () => {
  showAlert('هل أنت متأكد؟', 'لن يظهر المريض في القائمة', [{ text: 'أرشفة', style: 'careful' }]);
  render(<QuestionHost />);
  await screen.findByRole('dialog', { name: 'هل أنت متأكد؟', description: 'لن يظهر المريض في القائمة' });
});
