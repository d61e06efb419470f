import { fireEvent } from '@testing-library/react';
import { afterEach, expect, it } from 'vitest';
import { holdKeys, holdUntilOpen } from './heldKeys';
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

it('gives no part of an amount to other fields when the one that has the focus is replaced, until somebody presses one', async () => {
  const heard: string[] = [];
  const button = addButton('dialog');
  const panel = button.parentElement as HTMLElement;
  panel.tabIndex = -1;
  panel.addEventListener('keydown', ({ key }) => heard.push(key));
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
  fireEvent.keyDown(panel, { key: '5' });
  expect(heard).toEqual(['Enter']);
  fireEvent.pointerDown(panel);
  fireEvent.keyDown(panel, { key: '7' });
  expect(heard).toEqual(['Enter', '7']);
});
