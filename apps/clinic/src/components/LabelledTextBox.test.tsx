/*
 * Renders the labelled input in a DOM and types into it as a user would, to check that submitting
 * leaves the focus in place.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { LabelledTextBox } from './LabelledTextBox';

it('keeps the focus when Enter is pressed', async () => {
  const submit = vi.fn();
  render(<LabelledTextBox label="الاسم" onSubmitEditing={submit} />);
  // Finding the input by its label also requires that it has an accessible name.
  const field = screen.getByLabelText('الاسم');
  await userEvent.type(field, 'رنا{Enter}');
  expect(submit).toHaveBeenCalledOnce();
  // The browser's field gives up its focus only after the event.
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(document.activeElement).toBe(field);
});
