import { fireEvent } from '@testing-library/react';
import { afterEach, expect, it } from 'vitest';
import { holdUntilOpen } from './heldKeys';
import './pressHeldKeys';

afterEach(() => document.body.replaceChildren());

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
  holdUntilOpen();
  fireEvent.keyDown(entry, { key: 'د' });
  opener.focus();
  fireEvent.keyDown(opener, { key: 'و' });
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(heard).toEqual([]);
  addButton('dialog').focus();
  await expect.poll(() => heard).toEqual(['د dialog', 'و dialog']);
});
